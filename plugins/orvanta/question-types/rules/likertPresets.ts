/*
 * Links the preset scales of a Likert question to their option texts. Choosing a preset through
 * withPreset replaces the options with fresh ones; presetOf goes the other way and compares the
 * present texts with those of the named preset. Both rely on createOptionNames, so writing and
 * recognising can't drift apart.
 */
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { LIKERT_SCALES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { newOption, optionsOf, renumberOptions } from './options.ts'
import { plainText, tidy, toHtml } from './plainText.ts'

const { AGREEMENT, CONFIDENCE, CUSTOM, FREQUENCY, QUALITY, SATISFACTION } = LIKERT_SCALES

/**
 * Agreement is left out on purpose of lookup: an id without an entry falls back to it in
 * createOptionNames.
 */
const TEXT_KEYS: Record<string, keyof typeof lang.assessmentQuestionScale.options> = {
  [CONFIDENCE.id]: 'likertConfidence',
  [FREQUENCY.id]: 'likertFrequency',
  [QUALITY.id]: 'likertQuality',
  [SATISFACTION.id]: 'likertSatisfaction',
}

export function isLikertPreset(id?: string): boolean {
  return Object.values(LIKERT_SCALES).some((preset) => preset.id === id)
}

export function createOptionNames(presetId: string): readonly string[] {
  return lang.assessmentQuestionScale.options[TEXT_KEYS[presetId] ?? 'likertAgreement']
}

export function createActivityOptionsForScoreCodeId(presetId: string): QuestionOption[] {
  // Option texts are rich text, so a plain name is escaped first.
  return renumberOptions(createOptionNames(presetId).map((name) => newOption({ optionText: toHtml(name) })))
}

/** A preset brings its options; a custom scale begins with those that are there. */
export function withPreset(question: Question, id: string): Question {
  const activityOptions = id === CUSTOM.id ? question.activityOptions : createActivityOptionsForScoreCodeId(id)
  return { ...question, optionSourceCode: { id }, activityOptions }
}

/** The preset that the question names, for as long as its options still read like it. */
export function presetOf(question: Question): string {
  const named = question.optionSourceCode?.id
  const id = named && isLikertPreset(named) ? named : AGREEMENT.id
  const texts = optionsOf(question).map(({ optionText }) => plainText(optionText))
  // Number, order and wording must all match; one edited label makes the scale custom. tidy gives
  // the names the same form that plainText gives the options.
  return texts.join('\n') === createOptionNames(id).map(tidy).join('\n') ? id : CUSTOM.id
}
