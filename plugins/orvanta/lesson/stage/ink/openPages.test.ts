/*
 * Checks which ink is seen, erased and cleared when the documents of a card show different pages.
 * Strokes are put through writeOnPage first, which notes the page under them, or for an eraser the
 * open page of each document. The resulting lists then go to the functions that filter, split or
 * count them.
 */
import { expect, test } from 'vitest'
import type { Component } from '../../model/Component.ts'
import { cardOf, componentOf } from '../card/testCard.tsx'
import { createStrokeComponent } from './Brush.ts'
import { clearedOnOpenPages, countSpared, OpenPages, onOpenPages, sheetsOf, writeOnPage } from './openPages.ts'

const sheet = (openPage?: number) => componentOf('sheet', 'document', { openPage })
const stroke = (x: number, fill?: string) => {
  const points = [
    {
      type: 'curve',
      points: [
        { x, y: 20 },
        { x: x + 20, y: 40 },
      ],
    },
  ]
  return createStrokeComponent({ mode: 'PEN', fill, width: 1, fine: 1, opacity: 1 }, points)
}
const write = (id: string, x: number, page: number, fill: string | undefined = 'red') =>
  ({ id, ...writeOnPage(stroke(x, fill), [sheet(page)], new OpenPages()) }) as Component
/**
 * The place doesn't matter here: an eraser's stroke notes the open pages of all documents,
 * wherever it lies.
 */
const rub = (page: number) => write('eraser', 50, page, '')
/** The card once two strokes were written on its third page, one of them beside the document. */
const written = (...documents: Component[]): Component[] => {
  return [...documents, write('on it', 50, 3), write('beside it', 300, 3)]
}

test.each<[string, Component[], string[]]>([
  ['is seen on it', [sheet(3)], ['sheet', 'on it', 'beside it']],
  ['is not seen on others', [sheet()], ['sheet', 'beside it']],
  ['stays when its document goes', [], ['on it', 'beside it']],
])('ink of a page %s', (_, documents, seen) => {
  expect(onOpenPages(cardOf('a', written(...documents)).components).map(({ id }) => id)).toEqual(seen)
})

test('whoever turns a page for themselves sees its ink, until the class goes on to another', () => {
  const pages = new OpenPages()
  pages.turn(sheet(1), 3)
  // The turn was made while the lesson had page 1, so it holds for the first sheet and shows page
  // 3. The second sheet has page 2, which discards the turn and hides the stroke on page 3.
  expect([sheet(1), sheet(2)].map((one) => onOpenPages(written(one), pages).length)).toEqual([3, 2])
})

test('erasing on one page leaves the ink of another in sight', () => {
  const sheets = sheetsOf([write('beside', 300, 1), write('one', 50, 1), rub(2)])
  expect(sheets.map((sheet) => sheet.map(({ id }) => id))).toEqual([['beside', 'eraser'], ['one']])
})

test('erasers are painted only where there is ink', () => {
  const sheets = sheetsOf([write('one', 50, 1), rub(1), rub(2)])
  expect(sheets.map((sheet) => sheet.map(({ id }) => id))).toEqual([['one', 'eraser']])
})

test('an eraser takes what was seen, and spares the ink of other pages for good', () => {
  const ink = [write('one', 50, 1), write('two', 50, 2), write('beside', 300, 1), write('eraser', 300, 2, '')]
  const shown = (page: number) => onOpenPages([sheet(page), ...ink], new OpenPages()).slice(1)
  const namesOf = (strokes: readonly { id?: string }[]) => strokes.map(({ id }) => id)
  expect(sheetsOf(shown(1)).map(namesOf)).toEqual([['one'], ['beside', 'eraser']])
  // With page 1 open, the eraser comes third and has spared "one", so all three strokes count.
  // With page 2 open, it has worked on everything before it.
  expect([countSpared(shown(1)), countSpared(shown(2))]).toEqual([3, 0])
  expect(namesOf(clearedOnOpenPages([sheet(1), ...ink]))).toEqual(['sheet', 'one', 'beside'])
  // Now the hidden stroke is "one", which the eraser never touched, so the eraser can go too.
  // Above, it had to stay to keep "two" erased.
  expect(namesOf(clearedOnOpenPages([sheet(2), ...ink]))).toEqual(['sheet', 'two', 'beside', 'eraser'])
})
