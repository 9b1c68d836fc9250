import type { Question } from '../model/Question.ts'

/** A question that isn't saved, as it outlasts its page. */
export interface LeftQuestion extends Question {
  /**
   * It has gone out like this, and the page was closed before an answer came. If it has arrived, this has changed since: the
   * date of its last save or, for a new one, how many there are in its list.
   */
  sentAfter?: number
}
