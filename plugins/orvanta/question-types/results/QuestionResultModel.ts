/*
 * Turns a student's raw response into what the results show: a status, a short text, points and
 * times for a cell, and full lines for the details. Both the short and the full form branch on
 * `answerFormOf`, and both find chosen options through `chosenOptions` and parts through
 * `readPart`. Nothing is stored here; each result is worked out from the question and the response
 * given.
 */
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { round, sum } from '#foundation/utils/numbers.ts'
import type { AttemptResult, QuestionResult } from '#tenant-server/contract/assessmentEngine.ts'
import { type AnswerLine, labelOfPart, toOptionLines } from '../player/feedback/toLines.ts'
import { chosenIds } from '../rules/Answer.ts'
import { answerFormOf, typeNameOf } from '../rules/answerFormOf.ts'
import { hasSlots } from '../rules/keyOptions.ts'
import { optionsOf } from '../rules/options.ts'
import { toHtml } from '../rules/plainText.ts'
import { rowsOf } from '../rules/rows.ts'
import { labelledOptions } from '../rules/trueFalseSets.ts'
import { type CellStatus, RESULTS_GRID_CONSTANTS } from './RESULTS_GRID_CONSTANTS.ts'

const { STATUS_CLASS_MAP } = RESULTS_GRID_CONSTANTS

/** What a teacher reads of one student's response to one question. */
export function QuestionResultModel(response: QuestionResult, activity: Question) {
  // `retries` holds the earlier attempts and `response` itself is the last one, so a total has to
  // take both.
  const { scoreStatus, retryCount, score, retries } = response
  const status = statusOf(response)
  // `retriesCount` stays 0 without a retry and otherwise counts attempts: one retry gives 2. An
  // empty `score` means no points yet and reads '_', while 0 reads as a number.
  return {
    status,
    itemClass: `${scoreStatus === 'MANUALLY_SCORED' ? 'manually-scored ' : ''}${STATUS_CLASS_MAP[status]}`,
    /** Rich text. */
    retryAnswer: describeAnswer(activity, response),
    /** Seconds over all attempts. */
    retryResponseTime: sum([...retries, response].map(({ responseTime }) => toSeconds(responseTime))),
    retriesCount: retryCount && retryCount + 1,
    retriedQuotaCls: isMended(response) ? 'mod-retry-quota' : '',
    studentScore: score === '' ? '_' : formatPoints(score),
  }
}

/** An answer's points are exact, so that their total is right. Nobody reads more than two decimals. */
export const formatPoints = (score: number | '') => formatNumber(score && round(score, -2))

/**
 * Waiting for points is only told of a given answer. SCORABLE with SKIPPED stays SKIPPED, and an
 * answer that has its points keeps its `responseStatus`.
 */
export function statusOf({ responseStatus, scoreStatus }: AttemptResult): CellStatus {
  return scoreStatus === 'SCORABLE' && responseStatus === 'ANSWERED' ? 'SCORABLE' : responseStatus
}

/** Whether a wrong answer became a right one. */
function isMended({ retryCount, incorrectCount, responseStatus }: QuestionResult): boolean {
  // All three are needed: a retry after a right answer mends nothing, and neither does one that
  // ended wrong.
  return retryCount > 0 && incorrectCount > 0 && responseStatus === 'CORRECT'
}

/** The answer in full, as the details show it. */
export function toAnswerLines(question: Question, attempt: AttemptResult): AnswerLine[] {
  const form = answerFormOf(question)
  if (form === 'options') return toOptionLines(question, chosenOptions(optionsOf(question), attempt))
  // An answer that is missing or empty gives no line at all, unlike an unanswered part below,
  // which keeps its line.
  if (form !== 'parts') return attempt.answer ? [{ id: question.id, text: describeAnswer(question, attempt) }] : []
  return rowsOf(question).map((row, index) => {
    // Goes by the question's rows, not by the answers, so the lines keep the question's order and
    // an empty part shows as `_`.
    const { option, typed, status } = readPart(question, row, attempt)
    return { id: row.id, label: labelOfPart(question, row, index), text: option?.optionText ?? typed, status }
  })
}

/** The answer as short as it can be said. What a student has typed is never markup. */
function describeAnswer(question: Question, attempt: AttemptResult): string {
  const form = answerFormOf(question)
  // Handed on as the markup it is; escaping it would show the tags as text.
  if (form === 'richText') return attempt.answer ?? ''
  if (form === 'parts') return attempt.answers ? describeParts(question, attempt) : ''
  const type = typeNameOf(question)
  if (form !== 'options') return toHtml(type === 'NUMBER' ? formatNumber(attempt.answer ?? '') : (attempt.answer ?? ''))
  // Letters and texts are both taken from this one array, so `indexOf` below finds the very
  // objects that `chosenOptions` returns.
  const options = type === 'TRUE_FALSE' ? labelledOptions(question) : optionsOf(question)
  const isLettered = type === 'MULTIPLE_CHOICE' || type === 'SORT'
  return chosenOptions(options, attempt)
    .map((option) => (isLettered ? translateOptionOrder(options.indexOf(option)) : option.optionText))
    .join(', ')
}

function describeParts(question: Question, attempt: AttemptResult): string {
  // Questions without slots letter their rows and stay on one line, as in 'A = _, B = 1'. Slots
  // are numbered from 1, each on a line of its own.
  const isLettered = !hasSlots(question)
  const isMatchList = typeNameOf(question) === 'CHOICE_LISTS'
  const parts = rowsOf(question).map((row, index) => {
    const { option, typed } = readPart(question, row, attempt)
    // In a match list the option is told by its number, so B = 1 means that the second row got the
    // option numbered 1.
    const text = option ? (isMatchList ? option.displaySeqNumber : option.optionText) : typed
    return `${isLettered ? translateOptionOrder(index) : index + 1} = ${text}`
  })
  return parts.join(isLettered ? ', ' : '<br/>')
}

/** A dragged label is an option of the slot where it belongs, not of the one where it was put. */
function readPart(question: Question, row: Question, { answers }: AttemptResult) {
  // Undefined where the student has left the part alone. `||` below treats an empty text in the
  // same way, so both become `_`.
  const part = answers?.find(({ questionId }) => questionId === row.id)
  // Searches the options of all rows and takes the first one chosen, since a part holds one option
  // here.
  const [option] = chosenOptions(rowsOf(question).flatMap(optionsOf), part)
  return { option, typed: toHtml(part?.answer || '_'), status: part?.responseStatus }
}

/**
 * Keeps the order of the chosen ids, which for a sorting question is the answer itself. An id that
 * the question doesn't have is dropped.
 */
function chosenOptions(options: QuestionOption[], answer?: Pick<AttemptResult, 'optionAnswers'>): QuestionOption[] {
  return chosenIds(answer).flatMap((chosen) => options.find(({ id }) => id === chosen) ?? [])
}

function toSeconds(time: string): number {
  // '01:30' gives 60 * 1 + 30 = 90. A part that is missing counts as 0.
  const [minutes = 0, seconds = 0] = time.split(':').map(Number)
  return 60 * minutes + seconds
}
