/*
 * Turns a stored item into the plain values a form edits, and these back into what the server
 * takes. `fieldsOf` chooses the fields for an item's type, `toFormValues` fills them, and
 * `toSentValue` sends back only the fields it is given. In between, records are held as bare ids,
 * with the empty text for none; learning standards stay whole records.
 */
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { escapeText } from '#ui-kit/rich-text/core/attributes.ts'
import type { Coded, RawResource, Standard } from '../services/DriveResource.ts'
import { toWebAddress } from '../services/toWebAddress.ts'
import { remarksOf } from './remarksOf.ts'

/** What the fields of an item's form hold. Records of lists are their ids. */
export interface FormValues {
  name: string
  url: string
  hasAuthenticatedContent: boolean
  description: string
  notes: string
  noteContent: string
  sections: string[]
  duration: string
  assignmentType: string
  subject: string
  gradeLevels: string[]
  language: string
  regions: string[]
  learningStandardItems: Standard[]
  /** With commas between them. */
  tags: string
  thumbnailResource: string
}

/**
 * A new key also needs an entry in `fieldsOf`, or no form shows it, and a value in both
 * `toFormValues` and `toSentValue`.
 */
export type FieldName = keyof FormValues

const WITH_COVER =
  'LESSON ASSESSMENT LEARNINGACTIVITY LEARNING_ACTIVITY ASSIGNMENT ACTIVITYBANK RUBRIC LEARNING_PACK LEARNINGPACK COURSE URL'

/** The fields that an item of this type has, in the order of the form. */
export function fieldsOf(
  { id, objectType = '' }: RawResource,
  hasStandards: boolean,
  isPublisher = false,
): FieldName[] {
  // These three have short forms of their own and return before the table below, so its general
  // fields never reach them.
  if (objectType === 'NOTEBOOK') return ['name', 'sections', 'tags']
  if (objectType === 'NOTE') return ['name', 'noteContent']
  if (objectType === 'NOTE_SECTION') return ['name']
  // The order of these keys is the order of the form, since `Object.keys` keeps the order in which
  // they are written.
  const fields: Partial<Record<FieldName, boolean>> = {
    name: true,
    url: objectType === 'URL',
    hasAuthenticatedContent: objectType === 'URL' && isPublisher,
    description: true,
    duration: objectType === 'UNIT',
    assignmentType: objectType === 'ASSIGNMENT',
    subject: true,
    gradeLevels: true,
    language: true,
    regions: true,
    tags: true,
    learningStandardItems: hasStandards,
    notes: objectType === 'LESSON',
    thumbnailResource: !!id && WITH_COVER.split(' ').includes(objectType),
  }
  // An entry that is false drops out: a `UNIT` keeps `duration` but has no `url` or `notes`.
  return (Object.keys(fields) as FieldName[]).filter((field) => fields[field])
}

/** The long texts as they are stored, which may have markup. */
export function textsOf(item: RawResource): Record<'description' | 'notes', string> {
  // The later spread wins, so what the drive entry holds goes before the item's own value, even
  // when it is null. Without an entry the item stands alone.
  const stored = { ...item, ...item.driveEntry }
  return { description: stored.description ?? '', notes: remarksOf(stored) }
}

export function toFormValues(item: RawResource): FormValues {
  // Merged as in `textsOf`. Only the name is taken from the item first, and from the drive entry
  // after that.
  const stored = { ...item, ...item.driveEntry }
  const { description, notes } = textsOf(item)
  // Takes a record or a bare id: `{ id: 'a1' }` and `'a1'` both give `'a1'`, null gives the empty
  // text.
  const idOf = (value?: Coded | string | null) => (typeof value === 'string' ? value : (value?.id ?? ''))
  // The content of a note may lie in its first component instead of in `noteContent`.
  const firstBlob = (item.components as { blob?: { content?: string } }[] | undefined)?.[0]?.blob
  return {
    name: item.name ?? stored.name ?? '',
    url: stored.url ?? '',
    hasAuthenticatedContent: Boolean(stored.hasAuthenticatedContent),
    description: asText(description),
    notes: HtmlSanitizer.isHtmlString(notes) ? notes : toRichText(notes),
    noteContent: String(item.noteContent ?? firstBlob?.content ?? ''),
    sections: stored.sections?.map(idOf) ?? [],
    duration: String(stored.duration || ''),
    assignmentType: idOf(stored.assignmentType ?? (stored.type as Coded | undefined)),
    subject: idOf(stored.subject),
    gradeLevels: stored.gradeLevels?.map(idOf) ?? [],
    language: idOf(stored.language),
    regions: stored.regions?.map(idOf) ?? [],
    learningStandardItems: stored.learningStandardItems ?? [],
    tags: stored.tags ?? '',
    thumbnailResource: stored.thumbnailResource?.id ?? '',
  }
}

/** These fields as the server takes them. */
export function toSentValue(values: FormValues, fields: readonly FieldName[]): Record<string, unknown> {
  // An empty id becomes null, not a record with an empty id.
  const record = (id: string) => (id ? { id } : null)
  // Starts from all values and replaces those the server wants in another shape. A duration of
  // `'45'` is sent as 45; an empty one, or one that is no number, as 0.
  const sent: Record<FieldName, unknown> = {
    ...values,
    name: values.name.trim(),
    url: toWebAddress(values.url),
    duration: Number(values.duration) || 0,
    sections: values.sections.map(record),
    gradeLevels: values.gradeLevels.map(record),
    regions: values.regions.map(record),
    subject: record(values.subject),
    language: record(values.language),
    assignmentType: { id: values.assignmentType },
    thumbnailResource: record(values.thumbnailResource),
  }
  // Only the named fields are sent, so the caller can leave out those that haven't changed.
  return Object.fromEntries(fields.map((field) => [field, sent[field]]))
}

/** Notes without markup are from an older form. */
const toRichText = (text: string) => text && `<p>${escapeText(text).replaceAll('\n', '<br>')}</p>`

/** A builder may have stored markup. It stays as long as the field isn't changed. */
function asText(text: string): string {
  // Ends of paragraphs and breaks become line breaks before the text is taken out, or the lines
  // would run together: `<p>One</p><p>Two</p>` is split after "One" and after "Two", and `trim`
  // removes the last break.
  return text && HtmlSanitizer.isHtmlString(text) ? TextUtils.get(text.replace(/<\/p>|<br\s*\/?>/g, '\n')).trim() : text
}
