import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { DataTransmitter, type Transmittable } from '#foundation/collab/DataTransmitter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { sendLessonMessage } from '../model/LessonFactory.ts'
import { LESSON_SERVER } from '../model/messages/LessonMessage.ts'

/** Sends to the lesson server. Each message goes straight onto the bus, so it needs no channel and keeps no queue. */
export class LessonDataTransmitter extends DataTransmitter {
  override transmit(message: Transmittable | CollabEnvelope): Promise<void> {
    const body = (typeof message.getBody === 'function' ? message.getBody() : message) as CollabEnvelope
    // What has waited for its user to sign in again goes out under the new sign-in.
    const collaborationToken = UserContext.collaborationToken() ?? body.collaborationToken
    const headers = { collaborationToken }
    return sendLessonMessage({ type: 'send', address: LESSON_SERVER, body: { ...body, collaborationToken }, headers })
  }
}
