/*
 * Holds the rules of the four types that are answered from one list of options: multiple choice,
 * true or false, Likert scales and sorting. Marks on the options are the key of the first two, a
 * Likert scale has none, and for a sort the order of the options itself is the key. Judging goes
 * through readChoice first, so that ids unknown to the question are refused even where nothing can
 * be judged. Options are then compared by how they look, not by id alone, which the compound types
 * reuse for their rows.
 */
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { LIKERT_SCALES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { type Answer, chosenIds, requireKnownIds } from '../Answer.ts'
import { keyFaults, optionFaults, textFaults } from '../Fault.ts'
import { isLikertPreset, presetOf, withPreset } from '../likertPresets.ts'
import {
  faceOf,
  fillOptions,
  isBlankOption,
  type ListRule,
  looksAlike,
  mapOptions,
  optionsOf,
  withOptions,
  withoutSpareOptions,
} from '../options.ts'
import { toChoices } from '../StudentQuestion.ts'
import { withSortLetters } from '../sortLetters.ts'
import { getAnswerOptions, getTrueFalseType } from '../trueFalseSets.ts'
import type { Judgement, TypeRules } from './TypeRules.ts'

export const CHOICES: ListRule = { least: 2 }

const SORTED: ListRule = {
  least: 3,
  // An option that still has one of the four prompts from sortPrompt as its text counts as empty,
  // just like a blank one.
  isEmpty: (option) =>
    isBlankOption(option) || [0, 1, 2, 3].some((at) => sortPrompt(at).optionText === option.optionText),
}

export const multipleChoice: TypeRules = {
  fit: (question) => fillOptions(question, optionsOf(question).length ? 2 : 4),
  faults: (question) => [...textFaults(question), ...optionFaults(question, CHOICES), ...keyFaults(question)],
  trim: (question) => withoutSpareOptions(question, CHOICES),
  arrange: (question, random) =>
    wantsRandomOptions(question) ? withOptions(question, shuffleArray(optionsOf(question), random)) : question,
  toStudent: (question) => ({ ...choicesOf(question), numberOfCorrectOptions: correctIds(question).length }),
  isSendable: hasChoice,
  judge: judgeChoice,
}

export const trueFalse: TypeRules = {
  // A list that isn't recognised as a true or false set is replaced as a whole, together with its
  // marks.
  fit: (question) => (getTrueFalseType(optionsOf(question)) ? question : withOptions(question, getAnswerOptions())),
  faults: multipleChoice.faults,
  toStudent: (question) => ({ ...choicesOf(question), numberOfCorrectOptions: 1 }),
  isSendable: hasChoice,
  judge: judgeChoice,
}

export const likert: TypeRules = {
  points: 'none',
  fit(question) {
    const named = question.optionSourceCode?.id
    // This holds for a question without any options too. A custom scale is left out, so that its
    // blank fields aren't overwritten by a preset.
    const isUnwritten = named !== LIKERT_SCALES.CUSTOM.id && optionsOf(question).every(isBlankOption)
    if (isUnwritten) return withPreset(question, named && isLikertPreset(named) ? named : LIKERT_SCALES.AGREEMENT.id)
    const scale = mapOptions(fillOptions(question, 2), () => ({ correct: false }))
    // The code is worked out again from the options as they are now, not carried over from the
    // question.
    return { ...scale, optionSourceCode: { id: presetOf(scale) } }
  },
  faults: (question) => [...textFaults(question), ...optionFaults(question, CHOICES)],
  trim: multipleChoice.trim,
  toStudent: trueFalse.toStudent,
  isSendable: hasChoice,
  // Reads the answer just to refuse unknown ids. With no judgement returned, grade reports it as
  // answered, with 0 points.
  judge: (question, answer) => void readChoice(question, answer),
}

export const sort: TypeRules = {
  fit(question) {
    const options = optionsOf(question)
    const filled = options.length ? fillOptions(question, 3) : withOptions(question, [0, 1, 2, 3].map(sortPrompt))
    // Marks left from another type are cleared, as the order alone is the key.
    return withSortLetters(mapOptions(filled, () => ({ correct: false })))
  },
  faults: (question) => [...textFaults(question), ...optionFaults(question, SORTED)],
  trim: (question) => withSortLetters(withoutSpareOptions(question, SORTED)),
  arrange(question, random) {
    const solved = optionsOf(question)
    // Where all options look alike, or there are none, each order is the solved one and the loop
    // below would never end.
    if (solved.every((option) => looksAlike(option, solved[0]))) return question
    let order = solved
    // Starts from the solved order, so it shuffles at least once and goes on until some place
    // differs visibly.
    while (isSolved(question, order)) order = shuffleArray(solved, random)
    return withOptions(question, order)
  },
  toStudent: choicesOf,
  isSendable: hasChoice,
  judge(question, answer) {
    const order = readChoice(question, answer)
    const options = optionsOf(question)
    const placed = order.flatMap((id) => options.filter((option) => option.id === id))
    const isRight = isSolved(question, placed)
    // With fewer than two options there is no order to judge.
    return options.length > 1 ? { parts: [{ activityId: question.id, isRight }], optionIds: order } : undefined
  },
}

export function wantsRandomOptions({ randomizeOptions, metadata }: Question): boolean {
  return Boolean(randomizeOptions || metadata?.randomOptions)
}

/**
 * The choice must match the whole key. Of the options "4", "5" and "4" with only the first marked,
 * picking the third is right, but picking both copies is wrong, being two options against one.
 * Without a marked option there is no judgement.
 */
export function judgeChoice(question: Question, answer?: Pick<Answer, 'optionAnswers'>): Judgement | undefined {
  const chosen = readChoice(question, answer)
  const correct = optionsOf(question).filter((option) => option.correct)
  const picked = optionsOf(question).filter(({ id }) => chosen.includes(id))
  const isRight = picked.length === correct.length && facesOf(picked) === facesOf(correct)
  return correct.length > 0 ? { parts: [{ activityId: question.id, isRight }], optionIds: chosen } : undefined
}

/** Of a set, in whatever order: one text for it, as comparing each with each takes long. */
const facesOf = (options: readonly QuestionOption[]) => JSON.stringify(options.map(faceOf).sort())

/** An option that was written twice is right in either copy. Those without any content are told apart by their letters. */
export function isSameChoice(key: QuestionOption, chosen?: QuestionOption): boolean {
  return chosen !== undefined && (key.id === chosen.id || faceOf(key) === faceOf(chosen))
}

export function readChoice(question: Question, answer?: Pick<Answer, 'optionAnswers'>): string[] {
  const chosen = chosenIds(answer)
  requireKnownIds(chosen, optionsOf(question))
  return chosen
}

function correctIds(question: Question): string[] {
  return optionsOf(question).flatMap(({ id, correct }) => (correct ? [id] : []))
}

/** Options that look alike, such as the two "the" of a sentence, may stand in each other's places. */
function isSolved(sort: Question, order: readonly QuestionOption[]): boolean {
  return optionsOf(sort).every((option, place) => looksAlike(option, order[place]))
}

function hasChoice(_: Question, answer: Answer): boolean {
  return chosenIds(answer).length > 0
}

function choicesOf(question: Question) {
  return { activityOptions: toChoices(optionsOf(question)) }
}

/** An option that hasn't been written yet. Its text shows greyed in an empty field. */
function sortPrompt(index: number): QuestionOption {
  // Ids count from 0 and the visible numbers from 1, so index 0 gives `_tmp0` and a text ending in
  // 1.
  return { id: `_tmp${index}`, optionText: `${lang.assessmentQuestionSort.enterOption} ${index + 1}` }
}
