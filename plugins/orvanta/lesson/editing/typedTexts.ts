import { escapeText } from '#ui-kit/rich-text/core/attributes.ts'
import { listChanges } from '../model/applyChanges.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import { rewrittenBy } from '../model/messages/namedByMessage.ts'

/** The change of a text's words or of a card's notes, if that is what the message is for. Undo has it as the only one of a batch. */
export function findTyped(message: LessonMessage) {
  if (message.type === 'cardNoteUpdate') {
    const { id, notes: value, old } = message.data
    return { id, value, old }
  }
  const [update, ...others] = rewrittenBy(message)
  const change = listChanges(update?.blob ?? []).find(({ property }) => property === 'content')
  return change && others.length === 0 ? { id: update!.id, ...change } : undefined
}

/** The message of `findTyped` as if its writer had gone on from another text. */
export function goOnFrom(message: LessonMessage, old: unknown): LessonMessage {
  if (message.type === 'cardNoteUpdate') return { ...message, data: { ...message.data, old: String(old ?? '') } }
  const components = rewrittenBy(message).map(({ id, blob }) => ({
    id,
    blob: listChanges(blob).map((one) => (one.property === 'content' ? { ...one, old } : one)),
  }))
  return { ...message, type: 'componentBatchUpdate', data: { components } }
}

/** What has been typed in these messages, on cards, in their notes or about the lesson: of each text its last form. */
export function typedTexts(messages: readonly LessonMessage[]): string {
  const texts = new Map<string, string>()
  for (const message of messages) {
    const typed = findTyped(message)
    if (typed) texts.set(typed.id, String(typed.value))
    else if (message.type === 'lessonMetaUpdate') {
      const { description, notes } = message.data.properties
      if (description) texts.set('description', toParagraphs(String(description)))
      if (notes) texts.set('notes', String(notes))
    }
  }
  return [...texts.values()].join('')
}

function toParagraphs(text: string): string {
  return text
    .split('\n')
    .map((line) => `<p>${escapeText(line)}</p>`)
    .join('')
}
