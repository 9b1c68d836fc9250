import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { newTempId } from '#assessment/model/tempIds.ts'
import { hasContent, tidy } from './plainText.ts'

type Options = readonly QuestionOption[]

/** The options of a question, row or slot in the order in which they show. */
export function optionsOf(question?: Question): QuestionOption[] {
  return (question?.activityOptions ?? [])
    .map((option, index) => ({ option, place: option.displaySeqNumber || index + 1 }))
    .sort((a, b) => a.place - b.place)
    .map(({ option }) => option)
}

/** The question with these options, numbered in the order of the list. */
export function withOptions(question: Question, options: Options): Question {
  return { ...question, activityOptions: renumberOptions(options) }
}

export function renumberOptions(options: Options): QuestionOption[] {
  return options.map((option, index) => ({ ...option, displaySeqNumber: index + 1 }))
}

export function newOption(fields?: Partial<QuestionOption>): QuestionOption {
  return { id: newTempId(), optionText: '', correct: false, ...fields }
}

export function addOption(question: Question, fields?: Partial<QuestionOption>): Question {
  return withOptions(question, [...optionsOf(question), newOption(fields)])
}

export function removeOption(question: Question, index: number): Question {
  return withOptions(question, without(optionsOf(question), index))
}

export function swapOptions(question: Question, a: number, b: number): Question {
  return withOptions(question, swap(optionsOf(question), a, b))
}

export function changeOption(question: Question, index: number, change: Partial<QuestionOption>): Question {
  return mapOptions(question, (_, at) => (at === index ? change : {}))
}

/** Lays a change over each option. */
export function mapOptions(
  question: Question,
  change: (option: QuestionOption, index: number) => Partial<QuestionOption>,
): Question {
  const options = optionsOf(question).map((option, index) => ({ ...option, ...change(option, index) }))
  return withOptions(question, options)
}

/** Makes one option the correct one; with an index that names none, no option is. */
export function markOnly(question: Question, index: number): Question {
  return mapOptions(question, (_, at) => ({ correct: at === index }))
}

/** Adds new options until there are as many as asked for. */
export function fillOptions(question: Question, count: number, fields?: Partial<QuestionOption>): Question {
  const options = optionsOf(question)
  while (options.length < count) options.push(newOption(fields))
  return withOptions(question, options)
}

export function isBlankOption({ optionText, metadata }: QuestionOption): boolean {
  return !hasContent(optionText) && !metadata?.resourceUrl
}

export interface ListRule {
  /** So many filled options are enough: those that are left empty beside them don't count. */
  least: number
  isEmpty?: (option: QuestionOption) => boolean
  /** All are right, as accepted answers are. Elsewhere whoever marks an empty option wants to fill it. */
  areAllRight?: boolean
}

/** The options that were offered or added, and that nobody used. */
export function spareOptions(
  options: Options,
  { least, isEmpty = isBlankOption, areAllRight }: ListRule,
): QuestionOption[] {
  const isUnused = (option: QuestionOption) =>
    isEmpty(option) && (areAllRight || !option.correct) && !hasContent(option.feedback)
  return options.filter((option) => !isEmpty(option)).length < least ? [] : options.filter(isUnused)
}

export function withoutSpareOptions(question: Question, rule: ListRule): Question {
  const options = optionsOf(question)
  const spare = spareOptions(options, rule)
  if (spare.length === 0) return question
  return withOptions(
    question,
    options.filter((option) => !spare.includes(option)),
  )
}

/** Whether a student has no way to tell two options apart. */
export function looksAlike(a: QuestionOption, b?: QuestionOption): boolean {
  return b !== undefined && looksOf(a) === looksOf(b)
}

/** What tells an option from others: its looks, or without any content its id. */
export function faceOf(option: QuestionOption): string {
  return isBlankOption(option) ? option.id : looksOf(option)
}

/** Markup counts: it may be a picture or a sound, or be what is asked about. */
export function looksOf({ optionText = '', metadata }: Pick<QuestionOption, 'optionText' | 'metadata'>): string {
  return `${metadata?.resourceUrl ?? ''}\n${tidy(optionText.replace(/<\/?p>|&nbsp;/g, ' '))}`
}

export function swap<Item>(list: readonly Item[], a: number, b: number): Item[] {
  const places: Record<number, number> = { [a]: b, [b]: a }
  return list.map((_, index) => list[places[index] ?? index]!)
}

export function without<Item>(list: readonly Item[], index: number): Item[] {
  return list.filter((_, at) => at !== index)
}
