import { LIKERT_SCALES } from '#foundation/constants/QUESTION_CODES.ts'
import { createOptionNames, isLikertPreset } from '#question-types/rules/likertPresets.ts'
import { getAnswerOptions, getTrueFalseType, TRUE_FALSE_TYPES } from '#question-types/rules/trueFalseSets.ts'
import { MAX_OPTIONS } from '../../model/Constants.ts'
import type { QuestionOption } from '../../model/Question.ts'

export const LikertOptionSets = {
  /** The texts of a kind of scale, in the page's language. */
  getOptions(id: string): readonly string[] {
    if (!isLikertPreset(id)) throw new Error(`unable to get likert options for "${id}"`)
    return id === LIKERT_SCALES.CUSTOM.id ? Array(MAX_OPTIONS).fill('') : createOptionNames(id)
  },
}

const KINDS = {
  TRUE_FALSE: 'true-false',
  TRUE_FALSE_DONTKNOW: 'true-false-dontknow',
  YES_NO: 'yes-no',
  YES_NO_DONTKNOW: 'yes-know-dontknow',
} as const

const WORDS = { TRUE: 'true', FALSE: 'false', DONTKNOW: 'dontknow', YES: 'yes', NO: 'no' } as const

type Labels = Record<'true' | 'false' | 'yes' | 'no', string>

/** The four kinds of true/false question, under the item bank's names. */
export const TrueFalseOptionSets = {
  ...KINDS,
  ...WORDS,

  getDefaultOptions: (): QuestionOption[][] => TRUE_FALSE_TYPES.map((type) => getAnswerOptions(type)),

  /** Options that don't begin with true or false count as yes and no. */
  getQuestionSubType(options: readonly QuestionOption[]) {
    const type = getTrueFalseType(options)
    if (options.length === 2) return type === 'TF' ? KINDS.TRUE_FALSE : KINDS.YES_NO
    if (options.length === 3) return type === 'TFD' ? KINDS.TRUE_FALSE_DONTKNOW : KINDS.YES_NO_DONTKNOW
    return undefined
  },

  getCorrectAnswer(optionText: string, labels: Labels): string | undefined {
    return new Map(Object.entries({ ...labels, [WORDS.DONTKNOW]: labels.false })).get(optionText.toLowerCase())
  },
}
