import { listChanges } from '../model/applyChanges.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'

/** What has been typed in these messages: of each text its last form. */
export function typedTexts(messages: readonly LessonMessage[]): string {
  const texts = new Map<string, string>()
  for (const { type, data } of messages) {
    if (type !== 'componentUpdate') continue
    for (const { property, value } of listChanges(data.blob))
      if (property === 'content') texts.set(data.id, String(value))
  }
  return [...texts.values()].join('')
}
