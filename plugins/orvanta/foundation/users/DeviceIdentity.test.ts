// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { DeviceIdentity } from './DeviceIdentity.ts'
import { validateHouseId } from './houseIds.ts'

test('a browser keeps its id until it is reset', () => {
  const { id } = DeviceIdentity
  expect(validateHouseId(id, false)).toBe(true)
  // The getter stores the id that it makes, so a second read gives the same one until `resetId`
  // removes it.
  expect([DeviceIdentity.id, DeviceIdentity.type]).toEqual([id, 'desktop'])
  DeviceIdentity.resetId()
  expect(DeviceIdentity.id).not.toBe(id)
})
