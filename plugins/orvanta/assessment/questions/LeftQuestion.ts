import type { Question } from '../model/Question.ts'

/** A question that isn't saved, as it outlasts its page. */
export interface LeftQuestion extends Question {
  /**
   * It went out as the page was closed, and this has changed since if it has arrived: the date of its last save or, for a
   * new one, how many there are in its list.
   */
  sentAfter?: number
}
