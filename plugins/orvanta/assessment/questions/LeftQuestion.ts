import { plainText } from '#question-types/rules/plainText.ts'
import type { Question } from '../model/Question.ts'

/** A question that isn't saved, as it outlasts its page. */
export interface LeftQuestion extends Question {
  /** It has gone out like this, and the page was closed before an answer came. */
  isSent?: boolean
}

/**
 * Whether what was sent has arrived, and would come back as an earlier version. If a save from elsewhere has come first, the
 * school has other words, and has refused these.
 */
export const hasArrived = (left: Question, stored?: Question): boolean =>
  stored !== undefined &&
  stored.lastUpdatedOn !== left.lastUpdatedOn &&
  (left.lastUpdatedOn === undefined || wordsOf(stored) === wordsOf(left))

function wordsOf({ instructions, metadata, activityOptions = [], activities = [] }: Question): string {
  const texts = [instructions, metadata?.clozeText, ...activityOptions.map(({ optionText }) => optionText)]
  return plainText([...texts, ...activities.map(wordsOf)].join(' '))
}
