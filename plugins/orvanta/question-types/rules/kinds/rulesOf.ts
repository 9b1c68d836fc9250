/*
 * Finds the rules of a question type by its id, so that grading, sending and other callers needn't
 * tell the types apart themselves.
 */
import type { QuestionTypeName } from '#assessment/model/Constants.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { likert, multipleChoice, sort, trueFalse } from './choices.ts'
import { choiceMatrix, fillBlank, labelImage, matchList } from './compound.ts'
import type { TypeRules } from './TypeRules.ts'
import { creative, essay, math, number, shortAnswer, wordSeed } from './written.ts'

/**
 * The Record type makes the compiler demand an entry for each type name.
 */
const TYPE_RULES: Record<QuestionTypeName, TypeRules> = {
  MULTIPLE_CHOICE: multipleChoice,
  TRUE_FALSE: trueFalse,
  LIKERT_SCALE: likert,
  SORT: sort,
  SHORT_TEXT: shortAnswer,
  MATH_FORMULA: math,
  NUMBER: number,
  LONG_TEXT: essay,
  CREATIVE_RESPONSE: creative,
  WORD_SEED: wordSeed,
  CHOICE_MATRIX: choiceMatrix,
  CHOICE_LISTS: matchList,
  LABEL_AN_IMAGE: labelImage,
  CLOZE: fillBlank,
}

/**
 * Built once when the module loads. Keys may be undefined so that a question without a type can be
 * looked up and simply finds nothing.
 */
const BY_ID = new Map<string | undefined, TypeRules>(
  Object.entries(TYPE_RULES).map(([name, rules]) => [QUESTION_TYPES[name as QuestionTypeName].id, rules]),
)

/** Nothing for a type that isn't known here. */
export function rulesOf(typeId?: string): TypeRules | undefined {
  return BY_ID.get(typeId)
}
