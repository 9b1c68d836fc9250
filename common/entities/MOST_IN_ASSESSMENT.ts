/** What the file of an assessment may hold: a few kilobytes of a packed one can hold millions, for which nobody has memory. */
export const MOST_IN_ASSESSMENT = {
  sections: 500,
  /** With their sub-questions. */
  questions: 5000,
  options: 50_000,
  /** Of match lists, each of whose rows has the responses of all: fifty pairs have 2500, though pages draw them once. */
  optionsOfLists: 250_000,
  /** Of passages, counted for each of their questions: that is how often a page gets them. */
  passageLetters: 30_000_000,
}
