/*
 * Gathers the codes and lookup tables of questions into one object, built once when the module
 * loads. Most of the tables about types and scores are derived from the foundation's codes, from
 * Constants.ts or from QUESTION_METAS, and follow changes there. The lists of complex types and of
 * types without feedback are written out by hand, so a new question type has to be added to them
 * where it belongs. WORD_SEED has no record in QUESTION_METAS, which is why its icon is added
 * separately.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import {
  ANSWER_OPTION_TYPES,
  DEFAULT_ASSESSMENT_TYPE_ID,
  QUESTION_LEVELS,
  QUESTION_TYPES,
  SCORING_OPTIONS,
} from '#foundation/constants/QUESTION_CODES.ts'
import { TAXONOMIES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { ACTIVITY_IDS, ACTIVITY_TYPES, LABEL_TYPES, type QuestionTypeName } from './Constants.ts'
import { mapTable } from './mapTable.ts'
import { QUESTION_METAS } from './QuestionTypes.ts'

/**
 * Both defaults are a multiple-choice question of the first level; they differ only in the scoring
 * passed in.
 */
const defaultActivity = (scoring: { id: string; name: string }) => ({
  ID: QUESTION_TYPES.MULTIPLE_CHOICE.id,
  NAME: QUESTION_TYPES.MULTIPLE_CHOICE.name,
  LEVEL_ID: QUESTION_LEVELS[0].id,
  SCORING_OPTION_CODE_ID: scoring.id,
  SCORING_OPTION_NAME: scoring.name,
})

/**
 * Returns its arguments unchanged. It is there for the types: a misspelt question type fails to
 * compile, while the result is a list of plain strings that can be searched for any string.
 */
const types = (...names: QuestionTypeName[]): readonly string[] => names

/**
 * The same array as QUESTION_LEVELS under a wider type, not a copy.
 */
export const ACTIVITY_LEVEL_REF_CODES: readonly { id: string; name: string }[] = QUESTION_LEVELS

/**
 * The PrintOption type is taken from the keys of this table, so the two can't drift apart.
 */
export const PRINT_OPTIONS = namesOf('QUESTIONS_ONLY', 'QUESTIONS_WITH_ANSWERS', 'ANSWERS_ONLY')

/** @public */
export type PrintOption = keyof typeof PRINT_OPTIONS

/** What the screens of assessments and item banks share. */
export const ASSESSMENT_CONSTANTS = {
  DEFAULT_SCORED_ACTIVITY: defaultActivity(SCORING_OPTIONS.SCORED),
  DEFAULT_ACTIVITY: defaultActivity(SCORING_OPTIONS.UNSCORED),
  ASSESSMENT_TYPES: { DEFAULT: DEFAULT_ASSESSMENT_TYPE_ID },
  NODE_TYPES: namesOf('BUILDER_PROPERTIES', 'SECTION', 'QUESTION'),
  PANEL_PROPERTY_TYPES: namesOf('ASSESSMENT', 'SECTION', 'QUESTION'),
  ITEM_ACTIONS: namesOf('SAVE', 'COPY', 'DELETE', 'PREVIEW'),
  TREE_ACTIONS: namesOf('QUICK_ADD', 'ADD_NEW_QUESTION', 'ADD_ITEM_FROM_BANK', 'IMPORT_RANDOM_QUESTIONS', 'SEARCH'),
  ACTIVITY_LEVEL_REF_CODES,
  ACTIVITY_TYPES,
  ACTIVITY_IDS,
  /** From a type's id to its name. */
  ACTIVITY_TYPE_MAPS: Object.fromEntries(Object.values(ACTIVITY_IDS).map(({ id, name }) => [id, name])),
  /** From a type's id to the class of its icon. */
  ACTIVITY_TYPE_CLASSNAMES: Object.fromEntries([
    ...QUESTION_METAS.map(({ id, icon }) => [id, icon] as const),
    [ACTIVITY_IDS.WORD_SEED.id, 'p-icon-qt-word-seed'] as const,
  ]),
  /** Made of sub-questions. */
  COMPLEX_ACTIVITY_TYPES: types('CHOICE_LISTS', 'CHOICE_MATRIX', 'CLOZE', 'LABEL_AN_IMAGE'),
  FEEDBACK_IGNORE: types('LONG_TEXT', 'CREATIVE_RESPONSE', 'LIKERT_SCALE', 'WORD_SEED'),
  ANSWER_OPTION_TYPES,
  LABEL_TYPES,
  SCORE_TYPE: mapTable(SCORING_OPTIONS, ({ id }): string => id),
  SCORE_TYPE_NAMES: mapTable(SCORING_OPTIONS, ({ name }): string => name),
  BLOOMS_ID: TAXONOMIES.BLOOMS,
  DOK_ID: TAXONOMIES.DEPTH_OF_KNOWLEDGE,
  PRINT_OPTIONS,
}
