/*
 * Renames three question types and keeps the other names, then offers lookups from key to id and
 * from id to key, along with the response limits by id.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { QUESTION_TYPES, RESPONSE_COUNTS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { mapTable } from './mapTable.ts'

/**
 * These three are taken out because they return below under shorter names; left in, they would
 * appear twice.
 */
const { LIKERT_SCALE, CREATIVE_RESPONSE, CHOICE_LISTS, ...SAME_NAMES } = QUESTION_TYPES

export const ACTIVITY_TYPE = mapTable(
  { ...SAME_NAMES, LIKERT: LIKERT_SCALE, CREATIVE: CREATIVE_RESPONSE, CHOICE_LIST: CHOICE_LISTS },
  ({ id }): string => id,
)

type TypeKey = keyof typeof ACTIVITY_TYPE

/** The types of questions under the names that polls, the player and reports use. */
export const QUESTION_ACTIVITY_TYPES = {
  ACTIVITY_TYPE,
  MAX_RESPONSES: Object.fromEntries<number>(RESPONSE_COUNTS.map(({ id, count }) => [id, count])),
  QUESTION_SET_MODE: CONSTANTS.QUESTION_SET_MODE,
  // A function, so the texts are read at the call and each caller gets its own inner object.
  trueFalseOptions: () => ({ TRUE_FALSE: { ...lang.core.assessment.optionText } }),
  // Gives the key used here, not the foundation's name: the id of LIKERT_SCALE gives LIKERT. An
  // unknown or missing id gives undefined.
  getActivityType: (id?: string): TypeKey | undefined =>
    (Object.keys(ACTIVITY_TYPE) as TypeKey[]).find((key) => ACTIVITY_TYPE[key] === id),
}
