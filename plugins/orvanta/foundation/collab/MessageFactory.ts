import { Compression } from '../compression/Compression.ts'
import { CONSTANTS } from '../constants/CONSTANTS.ts'
import { PageUser } from '../rest/PageUser.ts'
import { tabLearner } from '../users/tabLearner.ts'
import { UserContext } from '../users/UserContext.ts'
import type { CollabEnvelope, Sender } from './CollabEnvelope.ts'
import { CollabMessage } from './CollabMessage.ts'

const { COLLAB, STORAGE } = CONSTANTS

/** Wraps a feature's payload into a message. The factories of sessions, polls and cards derive from it. */
export class MessageFactory {
  async createMessage(type: string, payload: object = {}, compress = false): Promise<CollabMessage> {
    const { from } = payload as { from?: Sender }
    const isGuest = PageUser.isForGuests && !PageUser.id
    const envelope: CollabEnvelope = {
      type,
      version: COLLAB.V3,
      // A learner without an account is known by the id that the page stored when it joined.
      from: from || (!isGuest && UserContext.personId()) || tabLearner.read()[STORAGE.USER_ID],
      sourceSystem: COLLAB.SOURCE.ORVANTA,
      collaborationToken: isGuest ? undefined : UserContext.collaborationToken(),
    }
    const data = compress
      ? { data: await Compression.compress(JSON.stringify(payload)) }
      : ({ uncompressed: true, data: payload } as const)
    return new CollabMessage(type, { ...envelope, ...data })
  }
}
