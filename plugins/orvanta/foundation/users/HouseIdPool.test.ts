// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { openTestPage } from '../rest/testPage.ts'
import { HouseIdPool, IdPool, MessageIdPool } from './HouseIdPool.ts'

/**
 * The pool only passes these functions on, so they also work when taken off it.
 */
const { generateHouseId, validateHouseId, assertHouseId } = HouseIdPool

/**
 * The count runs on from batch to batch, so a repeated id could only come from the pool itself.
 */
function countingPool() {
  let last = 0
  const ask = vi.fn(async (size: number) => Array.from({ length: size }, () => String(++last)))
  return { pool: new IdPool(ask), ask }
}

test('the back-end fills both pools', async () => {
  await openTestPage()
  for (const pool of [HouseIdPool, MessageIdPool]) expect(validateHouseId(await pool.next())).toBe(true)
})

test('a pool asks for a batch when it runs short, and gives no id twice', async () => {
  const { pool, ask } = countingPool()
  // The first call fetches 20 ids and hands out 5, and the second takes the other 15 without
  // asking. The third finds the pool empty and adds a single batch, so 30 wanted ids yield 20.
  expect(await pool.get(5)).toEqual(['1', '2', '3', '4', '5'])
  expect(await pool.get(15)).toHaveLength(15)
  expect(ask).toHaveBeenCalledOnce()
  expect(await pool.get(30)).toHaveLength(20)

  // An empty id counts as missing. The pool is empty again, so both records ask for a batch at the
  // same time; each takes its id off the front once its batch is in, which keeps the two apart.
  const records = await pool.addMissingIds([{ id: 'kept' }, {}, { id: '' }])
  expect(new Set(records.map(({ id }) => id)).size).toBe(3)
  expect(records[0]?.id).toBe('kept')
})

test('the desktop application makes its ids itself', async () => {
  vi.spyOn(DesktopBridge, 'isDesktopApp').mockReturnValue(true)
  const { pool, ask } = countingPool()
  expect(validateHouseId(await pool.next())).toBe(true)
  expect(ask).not.toHaveBeenCalled()
})

describe('an id', () => {
  // The 13th digit, 4, is the version and the 17th, 8, belongs to the variant. The cases below
  // alter these, the case of the letters or the dashes.
  const id = '0123456789ab4cde8f0123456789abcd'
  const dashed = '01234567-89ab-4cde-8f01-23456789abcd'

  test.each([
    ['of our making', generateHouseId(), true, true],
    ['of our making with dashes', generateHouseId(false), false, true],
    ['in capitals with a digit as variant', id.toUpperCase(), true, true],
    ['in capitals with a letter as variant', id.replace('8f', 'af').toUpperCase(), true, false],
    ['in mixed case', id.replace('ab', 'AB'), true, false],
    ['of another version', id.replace('4c', '1c'), true, false],
    ['with dashes where none belong', dashed, true, false],
    ['without dashes where they belong', id, false, false],
    ['that is no text', 7, true, false],
  ])('%s', (_, value, strip, valid) => {
    expect(validateHouseId(value, strip)).toBe(valid)
  })

  test('that is none is named in the error', () => {
    expect(assertHouseId(id)).toBe(id)
    expect(() => assertHouseId('x')).toThrow("'x is not compliant with RFC 4122 v4. Did you use generate()?'")
  })
})
