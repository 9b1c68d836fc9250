import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { SentFromBoard } from '#tenant-server/contract/lessons.ts'
import { toWireData } from '../model/messages/toWireData.ts'

/** Below this many characters, packing takes longer than sending. */
const COMPRESSION_THRESHOLD = 64 * 1024

interface Sent extends Partial<SentFromBoard> {
  type: string
  data: object
}

export const LessonMessageFactory = {
  /** The message as it goes over the wire, signed by this page and its user, who had `seen` this revision. */
  create(lessonId: string, { type, data, board, played }: Sent, seen?: number): CollabMessage {
    return new CollabMessage(type, {
      type,
      ...(board && { board, played }),
      ...(seen !== undefined && { seen }),
      version: CONSTANTS.COLLAB.V3,
      sourceSystem: CONSTANTS.COLLAB.SOURCE.ORVANTA,
      uncompressed: true,
      data: { ...toWireData(data), lessonId },
    })
  },

  /** The same message, packed if it is long. Only then does anybody have to wait. */
  pack(message: CollabMessage): CollabMessage | Promise<CollabMessage> {
    const { uncompressed: _, data, ...envelope } = message.getBody()
    const text = JSON.stringify(data)
    if (text.length <= COMPRESSION_THRESHOLD) return message
    return Compression.compress(text).then(
      (pieces) => new CollabMessage(message.type!, { ...envelope, data: pieces }),
      (error) => {
        ErrorLog.error('LessonMessageFactory -> pack', error)
        return message
      },
    )
  },
}
