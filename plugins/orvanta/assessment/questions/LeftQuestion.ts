import { plainText } from '#question-types/rules/plainText.ts'
import { trimQuestion } from '#question-types/rules/trimQuestion.ts'
import type { Question } from '../model/Question.ts'

/** A question that isn't saved, as it outlasts its page. */
export interface LeftQuestion extends Question {
  /** It has gone out like this, and the page was closed before an answer came. */
  isSent?: boolean
}

/**
 * Whether what was sent has arrived, and would come back as an earlier version. If a save from elsewhere has come first, the
 * school has other content, and has refused this.
 */
export const hasArrived = (left: Question, stored?: Question): boolean =>
  stored !== undefined &&
  stored.lastUpdatedOn !== left.lastUpdatedOn &&
  (left.lastUpdatedOn === undefined || contentOf(stored) === contentOf(trimQuestion(left)))

/** Its words, points and key, which the school keeps as they were sent. */
function contentOf({ instructions, metadata, score = 1, activityOptions = [], activities = [] }: Question): string {
  const options = activityOptions.map(({ optionText, correct, correctOptionScore }) =>
    [optionText, Boolean(correct), correctOptionScore || 0].join(' '),
  )
  return plainText([instructions, metadata?.clozeText, score, ...options, ...activities.map(contentOf)].join(' '))
}
