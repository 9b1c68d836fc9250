/*
 * Checks how typed text becomes one multiple-choice question: where its options end, what text is
 * handed back unread, and how the response count follows from the marked options. The first table
 * joins the parsed options into one string with a star before the correct ones, so order, text and
 * marks are compared at once.
 */
import { expect, test } from 'vitest'
import { RESPONSE_COUNTS } from '#foundation/constants/QUESTION_CODES.ts'
import { QuickAddParser } from './QuickAddParser.ts'

/**
 * `numbered(2, '*')` gives the lines `*1. x1` and `*2. x2`; a count of 0 gives an empty string,
 * which the parser skips as a blank line.
 */
const numbered = (count: number, mark = '') =>
  Array.from({ length: count }, (_, index) => `${mark}${index + 1}. x${index + 1}`).join('\n')

// In the late-label case `b.` uses up `a.` as well, so `a. B` ends the options and `c. C` is never
// reached.
test.each([
  ['a star marks the key', '1. A\n*2. B\n3. C', 'A *B C'],
  ['no space is needed after a label', '*a.T\nb.U', '*T U'],
  ['a label that comes too late ends the options', 'b. A\na. B\nc. C', 'A'],
  ['labels may be skipped and mixed', '2. A\n4. B\nc. C\nA. D', 'A B C D'],
  ['blank lines, indents and carriage returns count for nothing', '\r\n  1. A\r\n\r\n 2. B \r\n', 'A B'],
  ['a line without a label ends the options', '1. A\nand so on\n2. B', 'A'],
  ['the tenth label is not the first', numbered(10), 'x1 x2 x3 x4 x5 x6 x7 x8 x9 x10'],
])('%s', (_, lines, options) => {
  const { instructions, activityOptions = [] } = QuickAddParser.parseActivity(`Is x<y?\n${lines}`)!.question
  expect(instructions).toBe('Is x<y?')
  expect(activityOptions.map(({ optionText, correct }) => (correct ? '*' : '') + optionText).join(' ')).toBe(options)
})

test.each([
  ['the next question', 'Sum?\n1. A\n2. B\n\nNext?\n1. C', 'Next?\n1. C'],
  ['an option that goes on in a second line', 'Order?\n1. A\n2. B that\n  wraps\n*3. C', '  wraps\n*3. C'],
  ['nothing', 'Sum?\n1. A\n2. B\n\n', ''],
])('%s is left unread', (_, text, unread) => {
  expect(QuickAddParser.parseActivity(text)?.unread).toBe(unread)
})

test('a single line is no question', () => {
  expect(QuickAddParser.parseActivity('Is x<y?')).toBeNull()
})

// The unmarked `a. No` can follow the numbers because letters come after them in the label order.
test.each([
  [0, 1],
  [2, 2],
  [6, 6],
  [8, 0],
])('with %i correct options the number of responses is %i', (correct, count) => {
  const { optionSourceCode } = QuickAddParser.parseActivity(`Which?\n${numbered(correct, '*')}\na. No`)!.question
  expect(RESPONSE_COUNTS.find(({ id }) => id === optionSourceCode?.id)?.count).toBe(count)
})
