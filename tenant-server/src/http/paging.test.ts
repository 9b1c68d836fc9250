/*
 * Runs the same questions against a list that SQL sorts and cuts and one that is sorted in memory,
 * so that both ways of paging must give the same answers and refusals.
 */
import { describe, expect, test } from 'vitest'
import { Store } from '../store/Store.ts'
import { type PageQuery, pageQuery, selectPage, slicePage } from './paging.ts'
import { readFields } from './readFields.ts'

/**
 * Mixed case on purpose: by plain character codes "Dog" would come before "bird".
 */
const PETS = [
  { name: 'cat', legs: 4 },
  { name: 'Ant', legs: 6 },
  { name: 'Dog', legs: 4 },
  { name: 'bird', legs: 2 },
]
type Pet = (typeof PETS)[number]
const toWire = ({ name }: Pet) => name

const stored = (asked: PageQuery) =>
  selectPage(new Store(), asked, {
    sql: "SELECT value ->> 'name' AS name, value ->> 'legs' AS legs FROM json_each(?)",
    values: [JSON.stringify(PETS)],
    sorts: { name: 'name COLLATE NOCASE', legs: 'legs' },
    thenBy: 'name COLLATE NOCASE',
    toWire,
  })
const atHand = (asked: PageQuery) =>
  slicePage(PETS, asked, { sorts: { name: ({ name }) => name, legs: ({ legs }) => legs }, toWire })

describe.each([
  ['a stored list', stored],
  ['a list at hand', atHand],
])('%s', (_, list) => {
  // Page 1 of size 3 skips 1 * 3 = 3 of the four names and leaves "Dog". By legs downwards, "cat"
  // and "Dog" tie at 4 and still run upwards by name.
  test.each([
    [{ pageSize: 9999, sortField: null }, ['Ant', 'bird', 'cat', 'Dog']],
    [{ pageNumber: '1', pageSize: '3' }, ['Dog']],
    [{ pageSize: 3, sortField: 'legs', sortDirection: 'desc' }, ['Ant', 'cat', 'Dog']],
    [{ pageNumber: 7, sortField: '', sortDirection: '' }, []],
  ])('answers %j', (asked, data) => {
    expect(list(readFields(pageQuery, asked)).envelope).toMatchObject({ data, totalElements: 4 })
  })

  // Both sort fields pass the schema as short strings; they are refused because `sorts` has no
  // entry of its own by that name.
  test.each([
    ['sortField', 'legs; DROP TABLE account'],
    ['sortField', 'constructor'],
    ['sortDirection', 'ASC, 1'],
    ['pageNumber', -1],
    ['pageSize', 0],
  ])('refuses the %s %j', (field, value) => {
    expect(() => list(readFields(pageQuery, { [field]: value }))).toThrow(
      expect.objectContaining({ status: 400, fields: [{ [field]: 'error.invalid.request' }] }),
    )
  })
})
