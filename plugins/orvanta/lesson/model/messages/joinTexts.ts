import { getElementFromTemplate, getTemplateFromTheme, parseTheme } from '../../themes/parseTheme.ts'
import { restyleText } from '../../themes/restyleText.ts'
import { type ParsedTheme, TEMPLATES } from '../../themes/theme.ts'
import { type Changes, listChanges } from '../applyChanges.ts'
import { isSegmentCard } from '../cardKinds.ts'
import { findCardById, findCardOfComponent, findComponentById } from '../findCardById.ts'
import { holdsRichText } from '../holdsRichText.ts'
import type { Lesson, LessonTheme } from '../Lesson.ts'
import type { PropertyChange } from '../PropertyChange.ts'
import type { LessonMessage } from './LessonMessage.ts'

/** What one has made of the text that one had seen, and the text as it is now. */
export interface TextChange {
  seen: string
  written: string
  present: string
}

/**
 * Characters of what is joined for one message. Only one that names a long text again and again has more: each time would make
 * another copy of it, and its texts then count as they were sent.
 */
const MOST_JOINED = 4_000_000

/**
 * The message with every text joined that somebody else has changed since its writer saw it. A text's change carries
 * what was seen as `old`; without it, it replaces what is there.
 */
export function joinTexts(lesson: Lesson, message: LessonMessage, join: (change: TextChange) => string): LessonMessage {
  let joined = 0
  const isTooMuch = (length: number) => {
    joined += length
    return joined > MOST_JOINED
  }
  if (message.type === 'lessonThemeUpdate') return restyleTexts(lesson, message, isTooMuch)
  return mapTexts(lesson, message, ({ old, value, present }) => {
    if (typeof old !== 'string' || old === present || isTooMuch(present.length)) return { old, value }
    return { old: present, value: value === present ? value : join({ seen: old, written: value, present }) }
  })
}

/** A theme changes the fonts in the texts, and brings each of them whole. Those that others have changed since get its fonts too. */
function restyleTexts(
  lesson: Lesson,
  message: Extract<LessonMessage, { type: 'lessonThemeUpdate' }>,
  isTooMuch: (length: number) => boolean,
): LessonMessage {
  const { theme, componentBlobChanges = [] } = message.data
  const [former, next] = [readThemeOf(lesson.theme), readThemeOf(theme)]
  const restyle = (entry: { id: string; blob: Changes }) => {
    const card = findCardOfComponent(lesson, entry.id)
    const { elementType = '', blob = {} } = card?.components.find(({ id }) => id === entry.id) ?? {}
    const { content: present = '' } = blob
    const isOlder = ({ property, old }: PropertyChange) =>
      property === 'content' && typeof old === 'string' && old !== present
    const { length } = listChanges(entry.blob).filter(isOlder)
    if (!card || length === 0 || isTooMuch(length * present.length)) return entry
    const layout = card.layoutName || (isSegmentCard(card) ? TEMPLATES.SEGMENT : TEMPLATES.BLANK)
    const elementOf = (of: ParsedTheme) => getElementFromTemplate(getTemplateFromTheme(of, layout), elementType)
    const value = restyleText(present, elementOf(former), elementOf(next))
    return {
      ...entry,
      blob: listChanges(entry.blob).map((one) => (isOlder(one) ? { ...one, old: present, value } : one)),
    }
  }
  const restyled = componentBlobChanges.map(restyle)
  if (restyled.every((one, at) => one === componentBlobChanges[at])) return message
  // What was a hint of the theme then, and has words by now, becomes none again.
  const written = new Set(
    restyled
      .filter((one, at) => one !== componentBlobChanges[at] && !findComponentById(lesson, one.id)?.styles.template)
      .map(({ id }) => id),
  )
  const withoutHint = (styles: Changes) =>
    listChanges(styles).filter(({ property }) => !property.startsWith('template.'))
  const componentStyleChanges = message.data.componentStyleChanges?.map((one) =>
    written.has(one.id) ? { ...one, styles: withoutHint(one.styles) } : one,
  )
  return { ...message, data: { ...message.data, componentStyleChanges, componentBlobChanges: restyled } }
}

/** One that can't be read has no fonts. */
function readThemeOf(theme: LessonTheme | undefined): ParsedTheme {
  try {
    return parseTheme(theme ?? {})
  } catch {
    return { id: '', name: '', templates: {} }
  }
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
