/** What the file of an assessment may hold: a few kilobytes of a packed one can hold millions, for which nobody has memory. */
export const MOST_IN_ASSESSMENT = {
  sections: 500,
  /** With their sub-questions. */
  questions: 5000,
  options: 50_000,
  /** Of passages, counted for each of their questions: that is how often a page gets them. */
  passageLetters: 30_000_000,
}
