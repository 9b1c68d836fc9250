import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { isBlankOption, type ListRule, optionsOf, spareOptions } from './options.ts'
import { hasContent } from './plainText.ts'

export type FaultCode =
  'noText' | 'tooLong' | 'tooFewOptions' | 'tooFewRows' | 'noKey' | 'noBlank' | 'noImage' | 'noMarker' | 'noMatch'

/** What keeps a question from being asked. Rows, slots and options count from 0. */
export interface Fault {
  code: FaultCode
  row?: number
  /** Without a row: an option of the question, or a response that all rows share. */
  option?: number
}

export function faultIf(isFaulty: boolean, code: FaultCode, row?: number): Fault[] {
  return isFaulty ? [{ code, ...(row !== undefined && { row }) }] : []
}

/** A picture can stand for the text. */
export function textFaults({ instructions, metadata }: Question, row?: number): Fault[] {
  return faultIf(!hasContent(instructions) && !metadata?.resourceUrl, 'noText', row)
}

export function optionFaults(question: Question | undefined, rule: ListRule, row?: number): Fault[] {
  const { least, isEmpty = isBlankOption } = rule
  const options = optionsOf(question)
  const spare = spareOptions(options, rule)
  const isMissing = (option: QuestionOption) => isEmpty(option) && !spare.includes(option)
  return [
    ...options.flatMap((each, option) =>
      faultIf(isMissing(each), 'noText', row).map((fault) => ({ ...fault, option })),
    ),
    ...faultIf(options.length < least, 'tooFewOptions', row),
  ]
}

export function keyFaults(question: Question, row?: number): Fault[] {
  return faultIf(!optionsOf(question).some(({ correct }) => correct), 'noKey', row)
}
