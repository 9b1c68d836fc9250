/*
 * Sets how typed and card-based kinds of question are fitted, checked for faults, limited, sent
 * and judged. The kinds with accepted answers share one factory, withAcceptedAnswers, and differ
 * chiefly in the comparison they hand to it. Their options hold the accepted answers, so fitting
 * marks each one correct, and judging passes through judgeTyped, which gathers the options that
 * the typed text fits. Essay keeps no options and has no judge; wordSeed builds on it but borrows
 * the sending rule of shortAnswer.
 */
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { type Fault, faultIf, optionFaults, textFaults } from '../Fault.ts'
import { fillOptions, type ListRule, mapOptions, optionsOf, withOptions, withoutSpareOptions } from '../options.ts'
import { countWords, plainText } from '../plainText.ts'
import { isSameText } from '../shortTexts.ts'
import { toNumberKey } from '../toNumberKey.ts'
import { isSameFormula, isWithinTolerance, type Signs, signsOf } from '../typedAnswers.ts'
import type { Judgement, TypeRules } from './TypeRules.ts'

type Fits = (typed: string, option: QuestionOption, signs: Signs, caseSensitive?: boolean) => boolean

/**
 * One filled answer is enough; blank ones beside it then count as spare although they are marked
 * correct.
 */
export const ACCEPTED: ListRule = { least: 1, areAllRight: true }

const typedText = withAcceptedAnswers(isSameText)

export const shortAnswer: TypeRules = {
  ...typedText,
  // Spread first, then overridden: the shared faults must be called through typedText, as
  // shortAnswer.faults would call itself.
  faults: (question) => [...typedText.faults(question), ...longKeys(question)],
  toStudent: limitOf,
  // Counts raw characters, and the limit itself is allowed: with maxChars 10, ten pass and eleven
  // don't. A limit of 0 means none.
  isSendable: ({ maxChars }, { answer = '' }) => answer !== '' && !(maxChars && answer.length > maxChars),
}

export const math = withAcceptedAnswers(isSameFormula)

export const number: TypeRules = {
  ...withAcceptedAnswers(isWithinTolerance),
  // What can't be read as a number stays in its field, to be mended.
  trim: undefined,
  // math.fit is the shared fitting and nothing peculiar to formulas. Only texts that can't be read
  // as a stored number go through toNumberKey, so keys already stored stay untouched.
  fit: (question) =>
    mapOptions(math.fit(question), ({ optionText }) => ({
      optionText: readStoredNumber(optionText) === undefined ? toNumberKey(optionText) : optionText,
    })),
  isSendable: (_, { answer = '' }) => readStoredNumber(answer) !== undefined,
}

export const essay: TypeRules = {
  fit: (question) => withOptions(question, []),
  faults: (question) => textFaults(question),
  toStudent: limitOf,
  // Here maxChars limits words, not characters. Points and commas part words, so "3.5" counts as
  // two.
  isSendable: ({ maxChars }, { answer }) => plainText(answer) !== '' && !(maxChars && countWords(answer) > maxChars),
}

export const wordSeed: TypeRules = {
  ...essay,
  points: 'none',
  // Spaces alone don't count as an answer, and the limit is in characters again, unlike in essay.
  isSendable: (question, answer) => !!answer.answer?.trim() && shortAnswer.isSendable(question, answer),
}

export const creative: TypeRules = {
  fit(question) {
    // Only the first option that has a card survives, so the other methods can look at place 0
    // alone.
    const withCard = optionsOf(question).filter(({ cardJson }) => cardJson)
    return withOptions(question, withCard.slice(0, 1))
  },
  faults: (question) => (optionsOf(question)[0]?.cardJson ? [] : textFaults(question)),
  toStudent(question) {
    const [option] = optionsOf(question)
    const card = readCardJson(option?.cardJson)
    // Builds the option anew from its id and the reduced card, so that no other field of it
    // reaches the student.
    return { activityOptions: option && card ? [{ id: option.id, cardJson: JSON.stringify(card) }] : [] }
  },
  isSendable: (_, { jsonAnswer }) => Boolean(jsonAnswer),
}

/** What is seen on a stored card; the teacher's notes are not part of it. */
export function readCardJson(cardJson?: string | null) {
  try {
    const card: unknown = JSON.parse(cardJson || 'null')
    return isPlainObject(card) ? { id: card.id, styles: card.styles, components: card.components } : undefined
  } catch {
    // A damaged card leaves the student an empty one.
    return undefined
  }
}

export function judgeTyped(
  question: Question,
  typed: string | undefined,
  signs: Signs,
  fits: (typed: string, option: QuestionOption, signs: Signs) => boolean,
): Judgement | undefined {
  // Without a correct option that has text there is nothing to compare with, and the result is
  // undefined rather than wrong. An empty answer, by contrast, is judged wrong with no optionIds.
  const accepted = optionsOf(question).filter(({ correct, optionText }) => correct && plainText(optionText))
  if (accepted.length === 0) return undefined
  const fitting = typed ? accepted.filter((option) => fits(typed, option, ofAuthor(option, signs))) : []
  const optionIds = fitting.map(({ id }) => id)
  return { parts: [{ activityId: question.id, isRight: optionIds.length > 0 }], optionIds }
}

/** An answer with a number is read as its author wrote it; of older ones, the language isn't known. */
const ofAuthor = ({ language }: QuestionOption, signs: Signs) => (language ? signsOf(signs.language, language) : signs)

function withAcceptedAnswers(fits: Fits): TypeRules {
  return {
    points: 'perOption',
    fit: fitAcceptedAnswers,
    faults(question) {
      const hasKey = optionsOf(question).some(({ optionText }) => plainText(optionText))
      return [...textFaults(question), ...(hasKey ? optionFaults(question, ACCEPTED) : faultIf(true, 'noKey'))]
    },
    trim: (question) => withoutSpareOptions(question, ACCEPTED),
    isSendable: (_, { answer }) => plainText(answer) !== '',
    // The case setting goes last, as a fourth argument, because judgeTyped itself passes only
    // three.
    judge: (question, { answer }, signs) =>
      judgeTyped(question, answer, signs, (...given) => fits(...given, question.caseSensitiveScoring)),
  }
}

/** The wrong choices of a converted question must not become accepted answers, nor may it lose its points. */
function fitAcceptedAnswers(question: Question): Question {
  const options = optionsOf(question)
  const marked = options.filter(({ correct }) => correct)
  // Correct options win: of A (wrong) and B (correct) only B stays. Where none is marked, every
  // option with text is kept.
  const kept = marked.length > 0 ? marked : options.filter(({ optionText }) => plainText(optionText))
  const filled = fillOptions(withOptions(question, kept), 1, { correctOptionScore: 1 })
  const scoring = question.scoringOptionCode?.id
  if (scoring === SCORING_OPTIONS.SCORED_PER_OPTION.id || scoring === SCORING_OPTIONS.UNSCORED.id)
    return mapOptions(filled, () => ({ correct: true }))
  // Each answer gets the full score, not a share: with a score of 5 and two answers both earn 5,
  // and maxPoints, which takes the highest, still gives 5.
  const scored = mapOptions(filled, () => ({ correct: true, correctOptionScore: question.score ?? 1 }))
  return { ...scored, scoringOptionCode: SCORING_OPTIONS.SCORED_PER_OPTION }
}

/** Those that no student could send. */
function longKeys(question: Question): Fault[] {
  const { maxChars } = limitOf(question)
  return optionsOf(question).flatMap(({ optionText }, option) =>
    maxChars > 0 && plainText(optionText).length > maxChars ? [{ code: 'tooLong' as const, option }] : [],
  )
}

function limitOf({ maxLength }: Question) {
  return { maxChars: maxLength || 0 }
}
