// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { PRINT_FRAME } from '../constants/PRINT_FRAME.ts'

// The module replaces the storages while it loads, so each test needs it to load afresh.
beforeEach(() => void vi.resetModules())

test('a frame that prints leaves alone what the tab around it keeps', async () => {
  // Kept under another name, because the global one leads to the storage in memory after the
  // import.
  const ofTab = sessionStorage
  ofTab.setItem('tab', 'a')
  // Set before the import, since the module compares the name as it loads.
  window.name = PRINT_FRAME
  onTestFinished(() => {
    window.name = ''
    Object.defineProperty(globalThis, 'sessionStorage', { value: ofTab, configurable: true })
  })
  await import('./memoryStorage.ts')
  expect(sessionStorage.getItem('tab')).toBeNull()
  sessionStorage.setItem('tab', 'b')
  expect(ofTab.getItem('tab')).toBe('a')
})

test('a page that may keep nothing on the device does so in memory, and leaves a full storage alone', async () => {
  const refuse = () => {
    throw new DOMException('The operation is insecure.', 'SecurityError')
  }
  // Its length of 1 settles the matter before anything is written, so the refusing setItem is
  // never reached.
  const full = { length: 1, setItem: refuse }
  Object.defineProperty(globalThis, 'localStorage', { get: refuse, configurable: true })
  Object.defineProperty(globalThis, 'sessionStorage', { value: full, configurable: true })
  await import('./memoryStorage.ts')
  localStorage.setItem('device', 'a')
  localStorage.setItem('draft', 'b')
  expect([localStorage.getItem('device'), localStorage.getItem('none'), localStorage.length]).toEqual(['a', null, 2])
  localStorage.removeItem('draft')
  // Each entry is an own enumerable property, so Object.keys lists the entries and nothing else,
  // as with a real storage.
  expect(Object.keys(localStorage)).toEqual(['device'])
  expect(sessionStorage).toBe(full)
})
