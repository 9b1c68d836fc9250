import { type Changes, listChanges } from '../applyChanges.ts'
import { findCardById, findComponentById } from '../findCardById.ts'
import { holdsRichText } from '../holdsRichText.ts'
import type { Lesson } from '../Lesson.ts'
import type { LessonMessage } from './LessonMessage.ts'

/** What one has made of the text that one had seen, and the text as it is now. */
export interface TextChange {
  seen: string
  written: string
  present: string
}

/** Characters of what is joined for one message. Only one that names a long text again and again has more. */
const MOST_JOINED = 4_000_000

/**
 * The message with every text joined that somebody else has changed since its writer saw it. A text's change carries
 * what was seen as `old`; without it, it replaces what is there.
 */
export function joinTexts(lesson: Lesson, message: LessonMessage, join: (change: TextChange) => string): LessonMessage {
  let joined = 0
  return mapTexts(lesson, message, ({ old, value, present }) => {
    if (typeof old !== 'string' || old === present) return { old, value }
    joined += present.length
    if (joined > MOST_JOINED) return { old, value }
    return { old: present, value: value === present ? value : join({ seen: old, written: value, present }) }
  })
}

/** The message with what its writer has seen: the lesson's own texts, where a change names no other. */
export function nameSeenTexts(lesson: Lesson, message: LessonMessage): LessonMessage {
  return mapTexts(lesson, message, ({ old, value, present }) => ({ old: old ?? present, value }))
}

/** The message of somebody who has made it from the lesson as it is now. */
export function seeTexts(lesson: Lesson, message: LessonMessage): LessonMessage {
  return mapTexts(lesson, message, ({ value, present }) => ({ old: present, value }))
}

interface Text {
  old?: string
  value: string
}

type Change = (text: Text & { present: string }) => Text

/** The message itself when no text in it is changed. */
function mapTexts(lesson: Lesson, message: LessonMessage, change: Change): LessonMessage {
  const { type, data } = message
  const mapText = (text: Partial<Text>, present: unknown = ''): Partial<Text> => {
    // Whoever takes back the first words of a text leaves none.
    const written = text.value ?? ''
    if (typeof written !== 'string' || typeof present !== 'string') return text
    const { old, value } = change({ ...text, value: written, present })
    if (value !== written) return { ...text, old, value }
    return old === text.old ? text : { ...text, old }
  }
  const mapIn = (changes: Changes, field: string, present: unknown): Changes => {
    const listed = listChanges(changes)
    const mapped = listed.map((one) => (one.property === field ? mapText(one as Text, present) : one))
    return mapped.every((one, at) => one === listed[at]) ? changes : (mapped as Changes)
  }
  const mapBlob = <Entry extends { id: string; blob: Changes }>(entry: Entry): Entry => {
    const component = findComponentById(lesson, entry.id)
    if (!component || !holdsRichText(component)) return entry
    const blob = mapIn(entry.blob, 'content', component.blob.content)
    return blob === entry.blob ? entry : { ...entry, blob }
  }
  const mapBlobs = (entries: readonly { id: string; blob: Changes }[]) => {
    const mapped = entries.map(mapBlob)
    return mapped.every((one, at) => one === entries[at]) ? entries : mapped
  }
  const changed = (fields: object) => {
    const isSame = Object.entries(fields).every(([field, value]) => Reflect.get(data, field) === value)
    return isSame ? message : ({ ...message, data: { ...data, ...fields } } as LessonMessage)
  }

  switch (type) {
    case 'componentUpdate':
      return changed(mapBlob(data))
    case 'componentBatchUpdate':
      return changed({ components: mapBlobs(data.components) })
    case 'lessonThemeUpdate':
      return data.componentBlobChanges
        ? changed({ componentBlobChanges: mapBlobs(data.componentBlobChanges) })
        : message
    case 'cardNoteUpdate': {
      const { old, value } = mapText({ old: data.old, value: data.notes }, findCardById(lesson, data.id)?.notes)
      return changed({ notes: value, ...(old !== undefined && { old }) })
    }
    case 'cardUpdate':
      return changed({ properties: mapIn(data.properties, 'notes', findCardById(lesson, data.id)?.notes) })
    default:
      return message
  }
}
