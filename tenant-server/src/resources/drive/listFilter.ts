import { z } from 'zod'
import { fold } from '#foundation/locale/fold.ts'
import { id, line } from '../../http/fields.ts'
import type { Value } from '../../store/Store.ts'
import { tagMark } from './core/tagMark.ts'

const ids = z.array(id).max(300).optional()

export const listFilter = z.object({
  /** Each text may hold several types with commas between them. */
  objectTypes: z.array(line).max(300).optional(),
  allDrive: z.boolean().optional(),
  /** Lessons with an assessment, and lessons without. */
  includeLBA: z.boolean().optional(),
  includeNonLbaLesson: z.boolean().optional(),
  excludeProtected: z.boolean().optional(),
  external: z.boolean().optional(),
  gradeLevels: ids,
  languages: ids,
  regions: ids,
  subjects: ids,
  learningStandardItems: ids,
  tags: z.array(line).max(50).optional(),
})

export type ListFilter = z.infer<typeof listFilter>

/** A piece of SQL that we wrote, and the values for it. */
export type Clause = [sql: string, ...values: Value[]]

const SAME_TYPES = [
  ['CATEGORY', 'FOLDER', 'MICRO_COMMUNITY', 'SHAREDCATEGORY'],
  ['LEARNING_PACK', 'LEARNINGPACK'],
  ['LEARNING_ACTIVITY', 'LEARNINGACTIVITY'],
  ['JPG', 'JPEG'],
  ['URL', 'WEB', 'WEBPAGE'],
]

const PROPERTY_OF = {
  gradeLevels: 'gradeLevels',
  languages: 'language',
  regions: 'regions',
  subjects: 'subject',
  learningStandardItems: 'learningStandardItems',
} as const

const MOST_WORDS = 8

/** What must hold for the entry `real`: every word, and of each list in the filter any one. */
export function toClauses(filter: ListFilter, words: string): Clause[] {
  const clauses: Clause[] = []
  const tags = filter.tags?.filter((tag) => tag.trim()).map((tag) => fold(tagMark(tag)))
  if (words || tags?.length) clauses.push([IN_TIME])
  for (const word of fold(words).split(/\s+/).filter(Boolean).slice(0, MOST_WORDS)) {
    // Several times as fast as `instr`.
    clauses.push(['real.search_text GLOB ?', `*${word.replace(/[*?[]/g, '[$&]')}*`])
  }
  const types = askedTypes(filter)
  if (types.length) clauses.push(['real.object_type IN (SELECT value FROM json_each(?))', JSON.stringify(types)])
  if (filter.includeLBA === false) clauses.push([`NOT (real.object_type = 'LESSON' AND real.has_assessment)`])
  if (filter.includeNonLbaLesson === false) clauses.push([`(real.object_type <> 'LESSON' OR real.has_assessment)`])
  if (filter.excludeProtected) clauses.push(['NOT real.protected'])
  if (filter.external === false) clauses.push([`real.object_type <> 'URL'`])
  for (const [field, property] of Object.entries(PROPERTY_OF)) {
    const wanted = filter[field as keyof typeof PROPERTY_OF]
    if (!wanted?.length) continue
    clauses.push([
      'EXISTS (SELECT 1 FROM json_each(real.properties, ?) WHERE value IN (SELECT value FROM json_each(?)))',
      `$.${property}`,
      JSON.stringify(wanted),
    ])
  }
  if (tags?.length) {
    clauses.push(['EXISTS (SELECT 1 FROM json_each(?) WHERE instr(real.search_text, value))', JSON.stringify(tags)])
  }
  return clauses
}

/** Looks at the clock before every long text, and now and then between short ones. */
const IN_TIME = '(real.rowid % 100 AND octet_length(real.search_text) < 1000 OR in_time())'

/** The object types that a filter lists, with their other spellings; none stands for all. */
export function askedTypes({ objectTypes = [] }: ListFilter): string[] {
  return objectTypes
    .flatMap((types) => types.toUpperCase().split(','))
    .filter(Boolean)
    .flatMap((type) => SAME_TYPES.find((same) => same.includes(type)) ?? type)
}
