import type { Question } from '../model/Question.ts'

/** A question that isn't saved, as it outlasts its page. */
export interface LeftQuestion extends Question {
  /** It has gone out like this, and the page was closed before an answer came. */
  isSent?: boolean
}

/** What was sent has arrived then, and would come back as an earlier version. */
export const isSavedSince = (left: Question, stored?: Question): boolean =>
  stored !== undefined && stored.lastUpdatedOn !== left.lastUpdatedOn
