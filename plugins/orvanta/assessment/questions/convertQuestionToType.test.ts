/*
 * Converts questions from one type to another and checks what must survive or change: the value of
 * a number, the points, the words of an answer and the limit on length. The first test replaces
 * the global document, which is restored after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { Essay, MathFormula, NumberAnswer, ShortAnswer } from '../model/QuestionTypes.ts'
import { convertQuestionToType } from './convertQuestionToType.ts'

afterEach(() => vi.unstubAllGlobals())

test('an answer in another language than the page’s stays the same number when it gets a tolerance', () => {
  vi.stubGlobal('document', { documentElement: { lang: 'fr-FR' } })
  const written = { id: 'a', optionText: '1,500', correct: true }
  // Gives the converted key for the same text, written in the given language or in none.
  const keyOf = (language?: string) => {
    const question = { id: 'q', activityType: { id: MathFormula.id }, activityOptions: [{ ...written, language }] }
    return convertQuestionToType(question, NumberAnswer.id).activityOptions?.[0]?.optionText
  }
  // The comma groups thousands in English, giving 1500, and marks decimals in French, giving 1.5.
  // An answer without a language is read in that of the page, here French.
  expect([keyOf('en-US'), keyOf('fr-FR'), keyOf()].map(Number)).toEqual([1500, 1.5, 1.5])
})

test('the points of a stored question go to the answers that it accepts as another type', () => {
  expect(maxPoints(convertQuestionToType(SAMPLES.choice, ShortAnswer.id))).toBe(maxPoints(SAMPLES.choice))
})

test('an answer of a true/false question becomes a word of the page, which students can type', () => {
  // Words that occur nowhere else prove that the text comes from `lang`. Only the correct answer
  // remains, so 'Falsch' is not expected.
  Object.assign(lang, { assessmentQuestionTrueFalse: { true: 'Wahr', false: 'Falsch' } })
  const converted = convertQuestionToType(SAMPLES.trueFalse, ShortAnswer.id)
  expect(converted.activityOptions?.map(({ optionText }) => optionText)).toEqual(['Wahr'])
})

test('a short answer of 20 characters becomes no essay of 20 words', () => {
  // The limit counts characters in one type and words in the other, so the number can't be carried
  // over.
  expect(convertQuestionToType({ ...SAMPLES.short, maxLength: 20 }, Essay.id).maxLength).toBeUndefined()
})
