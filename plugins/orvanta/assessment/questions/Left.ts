/** A question or passage that isn't saved, as it outlasts its page. */
export type Left<Work> = Work & {
  /**
   * It has gone out like this, and the page was closed before an answer came. If it has arrived, this has changed since: the
   * date of its last save or, for a new one, how many there are in its list.
   */
  sentAfter?: number
}
