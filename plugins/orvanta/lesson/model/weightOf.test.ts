/*
 * Checks by example which cards `weightOf` keeps within `HEAVIEST_CARD`. Small builders make the
 * long lists and long texts, and each row of the table names a card, its components and whether a
 * page has room for it.
 */
import { expect, test } from 'vitest'
import type { NewComponent } from './Component.ts'
import { HEAVIEST_CARD, weightOf } from './weightOf.ts'

const many = (count: number, component: NewComponent) => Array<NewComponent>(count).fill(component)
const text = (content: string): NewComponent => ({ type: 'text', blob: { content } })
const rowsOf = (count: number) =>
  `<table>${`<tr>${'<td><p><strong>1,250.50</strong></p></td>'.repeat(10)}</tr>`.repeat(count)}</table>`
/**
 * Each page has 1000 strokes: 50 pages hold 50,000, yet the card weighs 1000, since of the written
 * pages the heaviest alone counts.
 */
const workbook = (pages: number) =>
  Array.from({ length: pages }, (_, page) =>
    many(1000, { type: 'scribble', blob: { onPage: { document: 'book', page } } }),
  ).flat()

// Some rows lie close to the limit: seventy films make 70 × 300 = 21,000, just above 20,000.
test.each<[string, NewComponent[], boolean]>([
  ['an hour of everybody’s pen', many(10_000, { type: 'scribble' }), true],
  ['a workbook, of which one page is open', workbook(50), true],
  ['a table of 400 rows in bold', [text(rowsOf(400))], true],
  ['a chapter of 200 pages', [text(`<p>${'My words. '.repeat(50)}</p>`.repeat(1000))], true],
  ['the notes of a class', many(200, text('<p>My note</p>')), true],
  ['a sign of 150,000 characters', [{ type: 'shape', blob: { svgPath: 'L1 1|'.repeat(30_000) } }], true],
  ['a page’s own code', [{ type: 'embeddable', blob: { content: '<a>'.repeat(50_000) } }], true],
  ['an endless table', [text(rowsOf(1000))], false],
  ['seventy films', many(70, { type: 'video' }), false],
  ['a dozen games', many(12, { type: 'learningActivity' }), false],
  ['a dozen calculators', many(12, { type: 'tool', blob: { toolType: 'calculator' } }), false],
])('whether a page has room for a card with %s', (_, components, hasRoom) => {
  expect(weightOf({ components }) <= HEAVIEST_CARD).toBe(hasRoom)
})
