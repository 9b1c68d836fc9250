import { z } from 'zod'
import { joinWords } from '#foundation/richText/joinText.ts'
import type { EditData } from '#lesson/model/messages/LessonMessage.ts'
import { isLessonProperty } from '#lesson/model/messages/lessonProperties.ts'
import { line } from '../../http/fields.ts'
import { readFields } from '../../http/readFields.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { joinParagraphs } from '../saves/joinChanges.ts'
import { cleanText } from './cleanTexts.ts'
import { ENTRY_PROPERTIES } from './toWire.ts'

const ENTRY_FIELDS = { ...PROPERTY_FIELDS, name: line.optional() }
const OWN_FIELDS = z.looseObject({ assessment: z.looseObject({ id: line.optional() }).nullish() })

/** What the drive's lists add to a lesson, and a page may send back with it. */
const OF_THE_DRIVE =
  /^(rights|title|owner|categoryId|educationLevels|thumbnailResourceId|hasAssessment|lba|sharedStatus)$/

/** The properties with the texts joined that somebody else has changed since their writer saw them. */
export function joinProperties(stored: object, { properties, old = {} }: EditData['lessonMetaUpdate']) {
  const joined = Object.entries(old).flatMap(([field, seen]) => {
    const [sent, present] = [properties[field], Reflect.get(stored, field) ?? '']
    const isText = [seen, sent, present].every((text) => typeof text === 'string')
    if (!isText || present === seen || present === sent) return []
    const change = { loaded: String(seen), sent: String(sent), stored: String(present) }
    // Older notes from the drive have no markup.
    const isRich = field === 'notes' && Object.values(change).some((text) => /<[a-z]/i.test(text))
    return [[field, isRich ? joinParagraphs(change) : (joinWords(change) ?? `${change.stored}\n${change.sent}`)]]
  })
  return { ...properties, ...Object.fromEntries(joined) }
}

/** Sorts the properties that a page has sent into those of the entry and the lesson's own, and drops what is neither. */
export function splitProperties(sent: Record<string, unknown>) {
  const { name, ...fields } = readFields(ENTRY_FIELDS, { ...sent })
  const notes = fields.notes && cleanText(fields.notes)
  const isOwn = (field: string) =>
    isLessonProperty(field) && !ENTRY_PROPERTIES.includes(field) && !OF_THE_DRIVE.test(field)
  const own = readFields(OWN_FIELDS, Object.fromEntries(Object.entries(sent).filter(([field]) => isOwn(field))))
  return {
    own,
    name: name?.trim() || undefined,
    properties: readProperties({ ...fields, notes }),
    hasAssessment: 'assessment' in own ? Boolean(own.assessment?.id) : undefined,
  }
}
