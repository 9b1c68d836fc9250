/*
 * Measures strokes made of one segment, repeated many times, against the limits on painted area.
 * withinReason decides which strokes stay, and countSheetsWithinReason how many sheets sheetsOf
 * may spread them over. A group without a fill counts as an eraser.
 */
import { expect, test } from 'vitest'
import { sheetsOf } from './openPages.ts'
import type { Segment, Stroke, StrokeGroup } from './strokes.ts'
import { countSheetsWithinReason, withinReason } from './withinReason.ts'

const CARD = { width: 800, height: 600 }
const LETTER = [0, 3, 6, 9].map((x) => ({ x, y: x }))
const ACROSS = [
  { x: 0, y: 0 },
  { x: 800, y: 600 },
]
/**
 * Every place in the array holds the same segment object, so even 300,000 pieces take little
 * memory.
 */
const strokeOf = (group: Partial<StrokeGroup>, count: number, segment: Segment): Stroke => ({
  blob: { __groups: [{ ...group, points: Array(count).fill(segment) } as StrokeGroup] },
})
const letter = strokeOf({ fill: 'red' }, 16, { radius: 3, points: LETTER })

test.each<[string, Stroke[], number]>([
  ['two hours of handwriting', Array(10_000).fill(letter), 10_000],
  ['a quarter of an hour with the eraser', [strokeOf({ fine: 60 }, 60_000, { points: LETTER })], 1],
  [
    'a picture coloured with the highlighter',
    Array(2000).fill(strokeOf({ fill: 'red', fine: 30 }, 1, { points: ACROSS })),
    2000,
  ],
  ['a script’s eraser wider than the card', [strokeOf({ fine: 9999 }, 300_000, { points: LETTER.slice(0, 1) })], 0],
  ['its lines across the card', [strokeOf({ fine: 5 }, 180_000, { points: ACROSS })], 0],
  ['its endless line', [strokeOf({ fill: 'red' }, 1, { points: Array(150_000).fill(ACROSS).flat() })], 0],
  ['its arcs from far away', [strokeOf({ fill: 'red' }, 99, { center: ACROSS[0]!, radius: 1e7, angles: [0, 3] })], 0],
])('of %s, a card draws what a browser paints within seconds', (_, strokes, drawn) => {
  // The letter comes last and must still be drawn: a stroke that is left out uses up nothing of
  // the limit.
  const drawnOf = withinReason([...strokes, letter], CARD)
  expect(drawnOf).toHaveLength(drawn + 1)
})

// Taking fine as the width, each of the 60,000 pieces covers 69 by 69 units, about 0.01 of the
// card, and costs 0.01 more. That makes some 1196 cards, which go into 6000 five times.
test.each<[string, Stroke, number]>([
  ['A quarter of an hour with the eraser', strokeOf({ fine: 60 }, 60_000, { points: LETTER }), 5],
  ['A script’s eraser across the card', strokeOf({ fine: 200 }, 2000, { points: ACROSS }), 1],
])('%s is painted on as many pages as a browser manages within seconds', (_, eraser, times) => {
  const written = Array.from({ length: 40 }, (_, page) => ({
    blob: { ...letter.blob, onPage: { document: 'sheet', page } },
  }))
  const strokes = withinReason([...written, eraser], CARD)
  const sheets = sheetsOf(strokes, countSheetsWithinReason(strokes, CARD))
  expect(sheets.flat().filter((stroke) => stroke === eraser)).toHaveLength(times)
  // Forty written strokes and the eraser make 41, so limiting the sheets loses no stroke.
  expect(new Set(sheets.flat()).size).toBe(41)
})
