/*
 * Checks on a large sample that derived ids are distinct, valid and repeatable.
 */
import { expect, test } from 'vitest'
import { deriveHouseId, validateHouseId } from './houseIds.ts'

test('names that hardly differ lead to ids of their own, and always to the same', () => {
  // Neighbouring names differ in a digit or so, as 'copy1', '1' and 'copy2', '2', which a weak
  // mixing would let collide.
  const derive = () => Array.from({ length: 100_000 }, (_, index) => deriveHouseId(`copy${index % 300}`, `${index}`))
  const ids = derive()
  expect(new Set(ids).size).toBe(ids.length)
  // Neither half is alike more often than by chance.
  for (const part of [(id: string) => id.slice(0, 12), (id: string) => id.slice(18)])
    expect(new Set(ids.map(part)).size).toBe(ids.length)
  expect(ids.every((id) => validateHouseId(id))).toBe(true)
  expect(derive()).toEqual(ids)
})
