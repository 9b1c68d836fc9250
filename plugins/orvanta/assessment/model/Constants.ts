/*
 * Derives the names and ids of question types from the foundation's codes, and adds the few fixed
 * values that go with them. The other tables of the model build on these, and `Constants` offers
 * most of them again as one object.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import { ANSWER_OPTION_TYPES, LIKERT_SCALES, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { mapTable } from './mapTable.ts'

export const QUESTION_VIEW_MODE = {
  EDIT: 'edit',
  TEACHER_READ_ONLY: 'teacherReadOnly',
  STUDENT_RESPONSE: 'studentResponse',
} as const

/**
 * A type added to QUESTION_TYPES becomes a valid name here without further change.
 */
export type QuestionTypeName = keyof typeof QUESTION_TYPES

export const MAX_OPTIONS = 6
export const SCALE_ANSWER_OPTIONS = LIKERT_SCALES
export const FILL_BLANK_ANSWER_OPTION_CODES = mapTable(ANSWER_OPTION_TYPES, ({ id }): string => id)
/**
 * The same object as the one above, so a change to either would show in both.
 */
export const LABEL_IMAGE_ANSWER_OPTION_CODES = FILL_BLANK_ANSWER_OPTION_CODES
/**
 * `Object.keys` is typed as plain strings; the cast gives the names back their exact type.
 */
export const ACTIVITY_TYPES = namesOf(...(Object.keys(QUESTION_TYPES) as QuestionTypeName[]))
/**
 * The id is widened to a string, so that it can be compared with ids that come from stored
 * records.
 */
export const ACTIVITY_IDS = mapTable(QUESTION_TYPES, ({ id }, name) => ({ name, id: id as string }))
export const LABEL_TYPES = { ALPHA: 'alpha', NUM: 'num', NONE: 'none' } as const
export const IMPORT_SOURCE_TYPES = namesOf('ASSESSMENT', 'ACTIVITYBANK', 'LESSON')

export type ImportSourceType = keyof typeof IMPORT_SOURCE_TYPES

/** The constants of questions. @public */
export const Constants = {
  MODE: QUESTION_VIEW_MODE,
  SCALE_ANSWER_OPTIONS,
  FILL_BLANK_ANSWER_OPTION_CODES,
  LABEL_IMAGE_ANSWER_OPTION_CODES,
  MAX_OPTIONS,
  ACTIVITY_TYPES,
  ACTIVITY_IDS,
  LABEL_TYPES,
  IMPORT_SOURCE_TYPES,
}
