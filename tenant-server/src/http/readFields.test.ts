/*
 * Covers how a body is parsed and its fields are read: what is mended, what is refused, and that
 * size alone neither changes the result nor makes a refusal costly.
 */
import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { line } from './fields.ts'
import { parseBody } from './readBody.ts'
import { readFields } from './readFields.ts'

const many = <Entry>(make: () => Entry) => Array.from({ length: 20_000 }, make)

test('a large body is read as loosely as a small one', () => {
  const card = z.object({ ordinal: z.number().optional(), title: z.string(), marks: z.array(z.number()) })
  const cards = [
    ...many(() => ({ ordinal: null, title: 7, marks: ['1', '2'] })),
    { ordinal: '3', title: '', marks: [] },
  ]
  // Only 50 loosenings are allowed for a body, far fewer than its 20,001 cards. Each must
  // therefore mend one field in all cards at once: `ordinal`, `title` and `marks` take one each.
  const read = readFields({ cards: z.array(card) }, { cards }).cards
  expect(read.slice(-2)).toEqual([
    { title: '7', marks: [1, 2] },
    { ordinal: 3, title: '', marks: [] },
  ])
})

test('a large body full of faults is refused at the first that can’t be mended, without listing the others', () => {
  const look = vi.fn((entry: unknown) => entry)
  const fields = { cards: z.array(z.preprocess(look, z.object({ ordinal: z.number().optional() }))) }
  // The null in card 0 can be mended, but the number 1 in place of card 1 can't. Reading on would
  // look at all 20,001 entries.
  const cards = [{ ordinal: null }, ...many(() => 1)]
  const refused = { status: 400, fields: [{ 'cards.1': 'error.invalid.request' }] }
  expect(() => readFields(fields, { cards })).toThrow(expect.objectContaining(refused))
  expect(look.mock.calls.length).toBeLessThan(10)
})

test('a body of far too many empty lists is refused at once', () => {
  // This is valid JSON and only two levels deep, so the refusal has to come from the check before
  // `JSON.parse`.
  expect(() => parseBody(`[${'[],'.repeat(2_000_000)}[]]`)).toThrow('error.invalid.request')
})

test('a long list of records with the same names is read', () => {
  const points = Array.from({ length: 30_000 }, (_, x) => ({ x, y: 1 }))
  expect(parseBody(JSON.stringify({ points }))).toEqual({ points })
})

test('a name reads as it is written, on its own line', () => {
  const read = (name: string) => readFields({ name: line }, { name }).name
  expect(read(`Zoe${'\u0301'.repeat(90)}`)).toBe(`Zoe${'\u0301'.repeat(10)}`)
  // U+202E turns the direction of what follows, so that the name would show as "photoexe.png".
  expect(read('photo\u202egnp.exe')).toBe('photognp.exe')
})
