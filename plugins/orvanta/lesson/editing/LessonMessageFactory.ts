import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { NewComponent } from '../model/Component.ts'
import type { NewCard } from '../model/Lesson.ts'
import { isPageKey, storeCard, storeComponent, withoutPageKeys } from '../model/storedForm.ts'

/** Below this many characters, packing takes longer than sending. */
const COMPRESSION_THRESHOLD = 64 * 1024

export const LessonMessageFactory = {
  /** The message as it goes over the wire, signed by this page and its user. */
  create(lessonId: string, { type, data }: { type: string; data: object }): CollabMessage {
    return new CollabMessage(type, {
      type,
      version: CONSTANTS.COLLAB.V3,
      sourceSystem: CONSTANTS.COLLAB.SOURCE.ORVANTA,
      uncompressed: true,
      data: { ...toWire(data), lessonId },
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

function toWire(data: object): object {
  return Object.fromEntries(Object.entries(data).map(([field, value]) => [field, fieldToWire(field, value)]))
}

function fieldToWire(field: string, value: unknown): unknown {
  if (field === 'card') return storeCard(value as NewCard)
  if (isComponent(value) && (field === 'component' || field === 'components')) return storeComponent(value)
  if (!Array.isArray(value)) return withoutPageKeys(value)
  return value
    .filter((entry) => !entry?.property?.split('.').some(isPageKey))
    .map((entry) => {
      if (isComponent(entry) || typeof entry !== 'object') return fieldToWire(field, entry)
      // A change's former value is only of use on this page, and can be as long as a picture.
      return entry.property ? withoutPageKeys({ property: entry.property, value: entry.value }) : toWire(entry)
    })
}

function isComponent(value: unknown): value is NewComponent {
  return typeof value === 'object' && value !== null && 'type' in value
}
