/*
 * Builds cards of many equal texts and holds their work against `MOST_ON_CARD`: usual school work
 * must stay below it, and masses of costly texts must go above.
 */
import { expect, test } from 'vitest'
import { cleanRichText } from './cleanRichText.ts'
import { MOST_ON_CARD, workOfText, workOfTexts } from './workOfTexts.ts'

const formula = '<span class="mathquill-embedded-latex">\\frac{1}{2}</span>'
const marks = (count: number, text: string) => '<mark>'.repeat(count) + text + '</mark>'.repeat(count)

test.each([
  ['notes', 200, '<p>My note</p>'],
  ['essays', 12, `<p><span style="font-size:20px">${'My words. '.repeat(600)}</span></p>`],
  ['tables', 12, `<table>${'<tr><td>1</td><td>2</td><td>3</td></tr>'.repeat(30)}</table>`],
  ['worksheets of formulas', 12, `<p>${formula}<br></p>`.repeat(40)],
])('a card holds many %s', (_, count, content) => {
  expect(workOfCard(content, count)).toBeLessThan(MOST_ON_CARD)
})

// One text alone must fit, so it is the count that goes too far. At 20 pieces a text, 1200 tiny
// ones make 24,000, and notes are let off 4000 at most. Eight marks make nine boxes a line: 270
// letters weigh 270 × 9 / 12 = 202.5 instead of 45.
test.each([
  ['of a few letters', 1200, '<p>a</p>'],
  ['of breaks', 5, '<br>'.repeat(4500)],
  ['of formulas', 5, formula.repeat(400)],
  [
    'in wide tables',
    5,
    `<table>${'<tr><td data-colspan="1" title=" colspan=" colspan="100">a</td></tr>'.repeat(40)}</table>`,
  ],
  ['in many marks', 100, marks(8, 'a '.repeat(135))],
])('a card holds no mass of texts %s, which would hold a page up', (_, count, content) => {
  expect(workOfCard(content, 1)).toBeLessThan(MOST_ON_CARD)
  expect(workOfCard(content, count)).toBeGreaterThan(MOST_ON_CARD)
})

// With no `>` at the end, `TAG` would try every split between name and attributes, so `measure`
// must return before matching.
test("an embedded page's code is no text, and keeps nobody waiting", { timeout: 5000 }, () => {
  expect(workOfText({ type: 'embeddable', blob: { content: `<${'a'.repeat(150_000)}` } })).toBe(0)
})

function workOfCard(text: string, count: number): number {
  const content = cleanRichText(text)
  return workOfTexts(Array.from({ length: count }, () => ({ blob: { content } })))
}
