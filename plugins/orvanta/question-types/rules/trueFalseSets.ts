import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { optionsOf } from './options.ts'

/** The options are stored as these words in every language. `name` is the key of the set's text. */
export const TRUE_FALSE_OPTION_TYPES = {
  TF: { name: 'trueFalse', words: ['true', 'false'] },
  TFD: { name: 'trueFalseDontKnow', words: ['true', 'false', 'dontknow'] },
  YN: { name: 'yesNo', words: ['yes', 'no'] },
  YND: { name: 'yesNoDontKnow', words: ['yes', 'no', 'dontknow'] },
} as const

export type TrueFalseType = keyof typeof TRUE_FALSE_OPTION_TYPES

export const TRUE_FALSE_TYPES = Object.keys(TRUE_FALSE_OPTION_TYPES) as TrueFalseType[]

/** The place of the option that is never the correct one. */
export const DONT_KNOW = 2

/** Told by the number of options and the first of them. */
export function getTrueFalseType(options: readonly QuestionOption[]): TrueFalseType | undefined {
  const first = options[0]?.optionText?.toLowerCase()
  return TRUE_FALSE_TYPES.find((type) => {
    const { words } = TRUE_FALSE_OPTION_TYPES[type]
    return words.length === options.length && (first === words[0] || first === words[1])
  })
}

export function getAnswerOptions(type: TrueFalseType = 'TF'): QuestionOption[] {
  return TRUE_FALSE_OPTION_TYPES[type].words.map((optionText, index) => ({
    id: `_tmp${index + 1}`,
    optionText,
    correctOptionScore: 10,
    inCorrectOptionScore: 0,
    correct: false,
    feedback: '',
    displaySeqNumber: index + 1,
  }))
}

/** The options with each stored word in the reader's language. Any other text stays as it is. */
export function labelledOptions(question: Question): QuestionOption[] {
  const texts = lang.assessmentQuestionTrueFalse
  const words = { true: texts.true, false: texts.false, yes: texts.yes, no: texts.no, dontknow: texts.dontKnow }
  const labels = new Map<string | undefined, string>(Object.entries(words))
  return optionsOf(question).map((option) => ({
    ...option,
    optionText: labels.get(option.optionText) ?? option.optionText,
  }))
}
