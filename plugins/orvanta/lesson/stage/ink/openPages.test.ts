import { expect, test } from 'vitest'
import type { Component } from '../../model/Component.ts'
import { cardOf, componentOf } from '../card/testCard.tsx'
import { createStrokeComponent } from './Brush.ts'
import { OpenPages, onOpenPages, writeOnPages } from './openPages.ts'

const sheet = (openPage?: number) => componentOf('sheet', 'document', { openPage })
const stroke = (x: number) => {
  const points = [
    {
      type: 'curve',
      points: [
        { x, y: 20 },
        { x: x + 20, y: 40 },
      ],
    },
  ]
  return createStrokeComponent({ mode: 'PEN', fill: 'red', width: 1, fine: 1, opacity: 1 }, points)
}
/** The card once two strokes were written on its third page, one of them beside the document. */
const written = (...documents: Component[]): Component[] => {
  const strokes = writeOnPages([stroke(50), stroke(300)], [sheet(3)], new OpenPages())
  return [...documents, ...strokes.map((one, at) => ({ ...one, id: at === 0 ? 'on it' : 'beside it' }))]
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
  expect([sheet(1), sheet(2)].map((one) => onOpenPages(written(one), pages).length)).toEqual([3, 2])
})
