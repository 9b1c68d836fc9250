/*
 * Turns a listed question into the row that a question list shows, and decides whether the filters
 * leave that row visible. A row carries two statuses: `questionStatus` is the listed one, or
 * UNANSWERED once the question was seen, while `status` also takes in skipping and the `answered`
 * flag. The filters go by both, so a change in how either is derived also moves rows from one
 * filter to another.
 */
import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { replaceBlanks } from '#question-types/rules/blanks.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'

/** A question of an assessment, as the school or the authoring application lists it. */
export interface ListedQuestion {
  questionId?: string
  questionNumber: number
  questionText?: string
  questionStatus?: string | null
  seen?: boolean
  skipped?: boolean
  answered?: boolean
  numberOfRetriesRemaining?: number
}

/**
 * `showFeedback` governs the retries and the finer filters, `showAnswerOnIncorrectResponse` the
 * words for a verdict.
 */
export interface Feedback {
  showFeedback?: boolean
  showAnswerOnIncorrectResponse?: boolean
}

export interface QuestionRow {
  /** The number of a question that has no id. */
  questionId: string | number
  questionNumber: number
  questionText: string
  questionStatus: string | null
  /** Null for a question that wasn't seen. */
  flagged: boolean | null
  retries: string
  status: string
  statusLabel: string
}

const COMMON_FILTERS = ['showFlagged', 'showSkipped', 'showNotSeen', 'showUnanswered'] as const
const WITH_FEEDBACK = [
  'showAnsweredNotAuto',
  'showAnsweredCorrectly',
  'showAnsweredPartly',
  'showAnsweredIncorrectly',
] as const

export type StatusFilter = (typeof COMMON_FILTERS | typeof WITH_FEEDBACK)[number] | 'showAnswered'

export function listFilters(showFeedback = false): StatusFilter[] {
  return [...(showFeedback ? WITH_FEEDBACK : (['showAnswered'] as const)), ...COMMON_FILTERS]
}

export function toQuestionRow(
  question: ListedQuestion,
  { showFeedback, showAnswerOnIncorrectResponse }: Feedback,
  isFlagged: (questionId: string | number) => boolean,
): QuestionRow {
  const { questionNumber, questionId = questionNumber, skipped, answered, numberOfRetriesRemaining = 0 } = question
  const texts = lang.assessmentlearner.navigationGrid
  const isSeen = Boolean(question.questionStatus || question.seen)
  const questionStatus = question.questionStatus || (isSeen ? 'UNANSWERED' : null)
  // Where the listing has an `answered` flag, that flag decides: INCORRECT with `answered: true`
  // becomes ANSWERED. Without it the questionStatus is taken.
  const given = answered === undefined ? (questionStatus ?? '') : answered ? 'ANSWERED' : ''
  const status = skipped ? 'SKIPPED' : given
  // A status without an entry, such as NOT_SCORED, gets the word for answered below. The empty
  // status needs an entry of its own, since `??` lets an empty string stand.
  const labels: Record<string, string> = {
    '': '',
    SKIPPED: texts.skipped,
    UNANSWERED: texts.unanswered,
    ...(showAnswerOnIncorrectResponse && {
      CORRECT: texts.correct,
      PARTIALLY_CORRECT: lang.assessment.resultsViewer.status.PARTIALLY_CORRECT,
      INCORRECT: texts.incorrect,
    }),
  }
  const retries = stringFormat(getSentence(numberOfRetriesRemaining, texts.retriesAvailable), numberOfRetriesRemaining)
  return {
    ...{ questionId, questionNumber, questionStatus, status },
    questionText: isSeen ? onOneLine(replaceBlanks(question.questionText ?? '', () => '___')) : texts.questionNotSeen,
    flagged: isSeen ? isFlagged(questionId) : null,
    retries: showFeedback && ['INCORRECT', 'PARTIALLY_CORRECT'].includes(questionStatus ?? '') ? retries : '',
    statusLabel: labels[status] ?? texts.answered,
  }
}

/** A row is shown for its status, and a bookmarked one also for its bookmark. */
export function isRowShown(row: QuestionRow, hidden: ReadonlySet<StatusFilter>, showFeedback = false): boolean {
  // With showSkipped hidden, a skipped row stays while it is bookmarked, until showFlagged is
  // hidden too. Hiding showFlagged alone removes nothing.
  return !hidden.has(filterOf(row, showFeedback)) || (row.flagged === true && !hidden.has('showFlagged'))
}

function filterOf({ status, questionStatus }: QuestionRow, showFeedback: boolean): StatusFilter {
  if (status === 'SKIPPED') return 'showSkipped'
  // Both are empty only for a question that wasn't seen. A seen one with `answered: false` has an
  // empty status but a questionStatus, and so counts as unanswered on the next line.
  if (!status && !questionStatus) return 'showNotSeen'
  if (!status || status === 'UNANSWERED') return 'showUnanswered'
  if (!showFeedback) return 'showAnswered'
  if (questionStatus === 'CORRECT') return 'showAnsweredCorrectly'
  if (questionStatus === 'PARTIALLY_CORRECT') return 'showAnsweredPartly'
  return questionStatus === 'INCORRECT' ? 'showAnsweredIncorrectly' : 'showAnsweredNotAuto'
}
