/*
 * Compares what `deepDiff` finds, as path, new value and old value, for nested, removed and
 * shallow cases.
 */
import { expect, test } from 'vitest'
import { deepDiff } from './deepDiff.ts'

// A key that is present but undefined counts as changed, not removed, and is listed once. An old
// null that is gone, like `d`, isn't reported.
test.each([
  ['a nested change', { a: { b: [1, 2] } }, { a: { b: [1, 3] } }, [['a.b.1', 2, 3]]],
  ['a nested value that was not there', { a: { b: 1 } }, {}, []],
  ['a removed value', { a: 1 }, { a: 1, c: 2, d: null }, [['c', undefined, 2]]],
  ['an emptied value', { a: undefined }, { a: 1 }, [['a', undefined, 1]]],
  ['no old record', { a: 1 }, undefined, []],
])('%s', (_, newRecord, oldRecord, expected) => {
  const found = deepDiff(newRecord, oldRecord).map(({ property, value, old }) => [property, value, old])
  expect(found).toEqual(expected)
})

test('a shallow comparison leaves nested values out and keeps the prefix', () => {
  expect(deepDiff({ a: { b: 1 }, c: 1 }, { a: { b: 2 }, c: 2 }, 'card', true)).toEqual([
    { property: 'card.c', value: 1, old: 2 },
  ])
})
