/*
 * Cleans what a page or a file brings to a lesson: rich texts, card names and addresses of file
 * servers. cleanMessage picks the fields to clean by the message's type, and cleanCard does the
 * same for a whole card and the tracks in it. Both empty the file addresses first, at any depth,
 * and then clean texts. What was sent is not changed in place.
 */
import { LONGEST_CARD_NAME } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { type Changes, listChanges } from '#lesson/model/applyChanges.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { findComponentById } from '#lesson/model/findCardById.ts'
import { holdsRichText } from '#lesson/model/holdsRichText.ts'
import type { Lesson, NewCard } from '#lesson/model/Lesson.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { cleanName } from '../../http/cleanName.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'

/** As an address, or as the value of a style. */
const FILE_SERVER = /^\s*(?:url\(\s*["']?)?file:[\\/]{2}(?![\\/][^\\/])/i

/** The message with all rich text in it cleaned, and without addresses that would send a page elsewhere. */
export function cleanMessage(lesson: Lesson, message: LessonMessage): LessonMessage {
  const { type, data } = withoutFileServers(message)
  const changed = (fields: object) => ({ type, data: { ...data, ...fields } }) as LessonMessage
  // An update names only an id and its changes, so the component in the lesson tells whether its
  // content is rich text.
  const cleanBlob = <Entry extends { id: string; blob: Changes }>(entry: Entry): Entry =>
    holdsRichText(findComponentById(lesson, entry.id)) ? { ...entry, blob: cleanChanges(entry.blob, 'content') } : entry

  switch (type) {
    case 'cardCreate':
      return changed({ card: cleanCard(data.card) })
    case 'cardNoteUpdate':
      return changed({ notes: cleanText(data.notes) })
    case 'cardUpdate':
      return changed({ properties: cleanChanges(cleanChanges(data.properties, 'notes'), 'name', cleanCardName) })
    case 'componentCreate':
    case 'componentGroupCreate':
      return changed({ component: data.component && cleanComponent(data.component) })
    case 'cardAddAnnotations':
    case 'componentBatchCreate':
      return changed({ components: data.components.map(cleanComponent) })
    case 'componentUpdate':
      return changed(cleanBlob(data))
    case 'componentBatchUpdate':
      return changed({ components: data.components.map(cleanBlob) })
    case 'lessonThemeUpdate':
      return changed({ componentBlobChanges: data.componentBlobChanges?.map(cleanBlob) })
    default:
      return { type, data } as LessonMessage
  }
}

export function cleanCard<Cleaned extends NewCard>(sent: Cleaned): Cleaned {
  const card = withoutFileServers(sent)
  return {
    ...card,
    ...(card.name && { name: cleanCardName(card.name) }),
    ...(card.notes && { notes: cleanText(card.notes) }),
    ...(card.components && { components: card.components.map(cleanComponent) }),
    ...(card.tracks && { tracks: card.tracks.map(cleanCard) }),
  }
}

/** The rich texts of cards that a page or a file has brought. */
export function richTextsOf(cards: readonly NewCard[] = []): string[] {
  // Gathers the same texts that cleanCard cleans, except names. Notes and contents may be absent,
  // hence the filter at the end.
  const texts = cards.flatMap(({ notes, components = [], tracks }) => [
    notes,
    ...components.filter(holdsRichText).map(({ blob }) => blob?.content),
    ...richTextsOf(tracks),
  ])
  return texts.filter((text) => typeof text === 'string')
}

export const cleanText = (text: unknown): string => cleanRichText(requireText(text))

/**
 * Cut first, so that cleanName never gets more than LONGEST_CARD_NAME characters.
 */
const cleanCardName = (name: unknown): string => cleanName(requireText(name).slice(0, LONGEST_CARD_NAME))

function requireText(text: unknown): string {
  if (typeof text !== 'string') throw refusal(400, 'error.invalid.request')
  return text
}

function cleanComponent(component: NewComponent): NewComponent {
  const { blob } = component
  return blob?.content && holdsRichText(component)
    ? { ...component, blob: { ...blob, content: cleanText(blob.content) } }
    : component
}

/** A lesson's files are the school's or the computer's own. What names a file server, at any depth, becomes empty. */
function withoutFileServers<Value>(value: Value): Value {
  // Nearly none has one, and to take the ink of a card apart would hold others up.
  if (!namesFileServer(value)) return value
  // Only a string that names a file server gets this far.
  if (typeof value === 'string') return '' as Value
  if (Array.isArray(value)) return value.map(withoutFileServers) as Value
  const kept = Object.entries(value as object).map(([name, entry]) => [name, withoutFileServers(entry)] as const)
  return Object.fromEntries(kept) as Value
}

function namesFileServer(value: unknown): boolean {
  if (typeof value === 'string') return FILE_SERVER.test(value)
  if (typeof value !== 'object' || value === null) return false
  if (Array.isArray(value)) return value.some(namesFileServer)
  // Stops at the first find and builds no list of entries, which matters for cards with much ink.
  for (const name in value) if (namesFileServer(value[name as keyof typeof value])) return true
  return false
}

function cleanChanges(changes: Changes, field: string, clean = cleanText): Changes {
  // A path into the field counts too, by its first part: 'content.a' belongs to 'content'. A
  // change without a value has no text to clean.
  const isText = ({ property, value }: { property: string; value?: unknown }) =>
    value != null && property.split('.')[0] === field
  if (!listChanges(changes).some(isText)) return changes
  // A cleaned change is written to the whole field: 'content.a' with the value 'x' becomes
  // 'content' with the cleaned 'x'. A path into a text thus can't bring in a part that went
  // uncleaned.
  return listChanges(changes).map((change) =>
    isText(change) ? { ...change, property: field, value: clean(change.value) } : change,
  )
}
