import { z } from 'zod'
import { REFERENCE_TYPES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { LONGEST_TAGS } from '#foundation/records/tagBounds.ts'
import type { Store } from '../../../store/Store.ts'
import type { Named } from '../../referenceData/countries.ts'
import { EDUCATION_LEVELS, REFERENCE_CODES } from '../../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../../referenceData/subjects.ts'
import { findStandardItems } from '../../standards/findStandardItems.ts'

/** How an entry is described. Records of other tables are kept by their ids. */
export interface Properties {
  description?: string
  /** The teacher's own notes. */
  notes?: string
  /** With commas between them. */
  tags?: string
  subject?: string
  language?: string
  gradeLevels?: string[]
  regions?: string[]
  learningStandardItems?: string[]
  assignmentType?: string
  /** The classes of a notebook. */
  sections?: string[]
  /** Days that a unit takes. */
  duration?: number
  /** The address of a link. */
  url?: string
  /** That address opens only with the token of a subscription. */
  hasAuthenticatedContent?: boolean
  /** The file of the cover picture. */
  thumbnailResource?: string
}

const idText = z.string().max(64)
/** Pages name a record by its id or send it whole. */
const reference = z.union([idText, z.object({ id: idText.nullish() })])
const references = z.array(reference).max(300).nullish()

/** The properties as pages send them: spread it into a body, and hand that body to `readProperties`. */
export const PROPERTY_FIELDS = {
  description: z.string().max(20_000).nullish(),
  notes: z.string().max(100_000).nullish(),
  tags: z.string().max(LONGEST_TAGS).nullish(),
  subject: reference.nullish(),
  language: reference.nullish(),
  gradeLevels: references,
  regions: references,
  learningStandardItems: references,
  assignmentType: reference.nullish(),
  sections: references,
  duration: z.number().min(0).max(10_000).nullish(),
  thumbnailResource: reference.nullish(),
}

export type SentProperties = z.infer<z.ZodObject<typeof PROPERTY_FIELDS>>

/** The changes that a page asks for: a field that wasn't sent stays as it is, and null empties one. */
export function readProperties(sent: SentProperties): Properties {
  const idOf = (value: z.infer<typeof reference> | null) => (typeof value === 'string' ? value : (value?.id ?? ''))
  const changes: Properties = {}
  for (const key of ['description', 'notes', 'tags'] as const) {
    if (sent[key] !== undefined) changes[key] = sent[key] ?? ''
  }
  for (const key of ['subject', 'language', 'assignmentType', 'thumbnailResource'] as const) {
    if (sent[key] !== undefined) changes[key] = idOf(sent[key])
  }
  for (const key of ['gradeLevels', 'regions', 'learningStandardItems', 'sections'] as const) {
    if (sent[key] !== undefined) changes[key] = [...new Set(sent[key]?.map(idOf).filter(Boolean))]
  }
  if (sent.duration !== undefined) changes.duration = sent.duration ?? 0
  return changes
}

/** The properties as pages read them, with the names of the records behind the ids. */
export function propertiesToWire(db: Store, properties: Properties) {
  const { description = '', tags = '', duration = 0, url, thumbnailResource, sections } = properties
  const subject = SUBJECT_LIST.find(({ id }) => id === properties.subject)
  const gradeLevels = named(EDUCATION_LEVELS, properties.gradeLevels)
  return {
    description,
    tags,
    duration,
    url,
    hasAuthenticatedContent: properties.hasAuthenticatedContent,
    subject: subject ? { ...subject, name: subject.title } : null,
    language: code(REFERENCE_TYPES.LANGUAGES, properties.language),
    gradeLevels,
    educationLevels: gradeLevels,
    regions: named(REFERENCE_CODES.get(REFERENCE_TYPES.COUNTRIES), properties.regions),
    learningStandardItems: findStandardItems(db, properties.learningStandardItems),
    assignmentType: code(REFERENCE_TYPES.ASSIGNMENT_TYPES, properties.assignmentType),
    sections: sections?.map((id) => ({ id })),
    thumbnailResource: thumbnailResource ? { id: thumbnailResource } : null,
    thumbnailResourceId: thumbnailResource || undefined,
  }
}

function named(list: readonly Named[] = [], ids: readonly string[] = []): Named[] {
  return ids.length === 0 ? [] : list.filter(({ id }) => ids.includes(id))
}

function code(type: string, id?: string): Named | null {
  return named(REFERENCE_CODES.get(type), id ? [id] : [])[0] ?? null
}
