/*
 * Gathers the reference lists into one map, keyed by the id of the list's type, and builds the
 * education levels beside it. Some lists come ready from shared constants; the others are made
 * here from plain names by codes and languages while the module loads. Those two are function
 * declarations, so the map can call them although they stand below it.
 */
import { COMPONENT_CODES } from '#foundation/constants/COMPONENT_CODES.ts'
import {
  ANSWER_OPTION_TYPES,
  DEFAULT_ASSESSMENT_TYPE_ID,
  LIKERT_SCALES,
  QUESTION_LEVELS,
  QUESTION_TYPES,
  RESPONSE_COUNTS,
  SCORING_OPTIONS,
} from '#foundation/constants/QUESTION_CODES.ts'
import { LANGUAGE_CODES, REFERENCE_TYPES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { COUNTRIES, type Named } from './countries.ts'
import { fixedId } from './fixedId.ts'

/** Every list of reference codes by the id of its type. */
export const REFERENCE_CODES: ReadonlyMap<string, readonly Named[]> = new Map<string, readonly Named[]>([
  [REFERENCE_TYPES.COMPONENT_TYPES, COMPONENT_CODES],
  [REFERENCE_TYPES.QUESTION_TYPES, Object.values(QUESTION_TYPES)],
  [REFERENCE_TYPES.QUESTION_LEVELS, QUESTION_LEVELS],
  [REFERENCE_TYPES.LIKERT_TYPES, Object.values(LIKERT_SCALES)],
  [REFERENCE_TYPES.SCORING_OPTIONS, Object.values(SCORING_OPTIONS)],
  [REFERENCE_TYPES.RESPONSE_TYPES, RESPONSE_COUNTS],
  [REFERENCE_TYPES.ANSWER_OPTION_TYPES, Object.values(ANSWER_OPTION_TYPES)],
  [REFERENCE_TYPES.COUNTRIES, COUNTRIES],
  [REFERENCE_TYPES.LANGUAGES, languages()],
  [
    REFERENCE_TYPES.ASSESSMENT_TYPES,
    [{ id: DEFAULT_ASSESSMENT_TYPE_ID, name: 'Formative' }, ...codes('assessment type', 'Diagnostic', 'Summative')],
  ],
  [REFERENCE_TYPES.DIFFICULTY_LEVELS, codes('difficulty', 'Easy', 'Medium', 'Hard')],
  [REFERENCE_TYPES.ASSIGNMENT_TYPES, codes('assignment type', 'Classwork', 'Homework', 'Project', 'Reading')],
  [REFERENCE_TYPES.QUESTION_CATEGORIES, codes('question category', 'Knowledge', 'Skill', 'Opinion')],
  [REFERENCE_TYPES.ANSWER_FLAG_REASONS, codes('flag reason', 'Off topic', 'Unkind', 'Copied', 'Needs a second look')],
  [REFERENCE_TYPES.USER_STATUSES, codes('user status', 'Active', 'Inactive')],
])

/** Screens put the word for a grade before these names and sort those that are numbers. */
export const EDUCATION_LEVELS = codes(
  'education level',
  'Pre-K',
  'K',
  ...Array.from({ length: 12 }, (_, index) => String(index + 1)),
  'Higher Education',
)

/**
 * The type goes into the hash with the name, so the same name in two lists gets two ids. Position
 * does not count: entries can be reordered, but a reworded name gets a new id.
 */
function codes(type: string, ...names: string[]): Named[] {
  return names.map((name) => ({ id: fixedId(type, name), name }))
}

function languages(): Named[] {
  const names = new Intl.DisplayNames('en', { type: 'language' })
  // The id hashes the language's code, not its displayed name, so a different spelling from Intl
  // moves the entry in the sorted list but leaves its id alone.
  return LANGUAGE_CODES.map((code) => ({ id: fixedId('language', code), name: names.of(code) ?? code })).sort((a, b) =>
    a.name.localeCompare(b.name, 'en'),
  )
}
