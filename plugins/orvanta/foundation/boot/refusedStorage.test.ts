/*
 * Checks that a localStorage that throws when it is read gives way to one in memory, while a
 * sessionStorage that holds something but takes no more stays the same object.
 */
import { expect, test } from 'vitest'

test('a page that may keep nothing on the device does so in memory, and leaves a full storage alone', async () => {
  const refuse = () => {
    throw new DOMException('The operation is insecure.', 'SecurityError')
  }
  const full = { length: 1, setItem: refuse }
  Object.defineProperty(globalThis, 'localStorage', { get: refuse, configurable: true })
  Object.defineProperty(globalThis, 'sessionStorage', { value: full, configurable: true })
  // Imported only here, because a static import would run before both storages are replaced.
  await import('./refusedStorage.ts')
  localStorage.setItem('device', 'a')
  localStorage.setItem('draft', 'b')
  expect([localStorage.getItem('device'), localStorage.getItem('none'), localStorage.length]).toEqual(['a', null, 2])
  localStorage.removeItem('draft')
  expect(Object.keys(localStorage)).toEqual(['device'])
  expect(sessionStorage).toBe(full)
})
