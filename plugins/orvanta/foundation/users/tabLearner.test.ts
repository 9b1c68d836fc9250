// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { tabLearner } from './tabLearner.ts'

test('a child learns at a device that is full, and the next tab doesn’t go on as the child before', () => {
  tabLearner.keep({ studentName: 'Max', userToken: 'his' })
  const device = localStorage
  // Reading and removing still reach the real storage; only writing fails, as on a full device.
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => device.getItem(key),
    removeItem: (key: string) => device.removeItem(key),
    setItem() {
      throw new DOMException('', 'QuotaExceededError')
    },
  })
  tabLearner.keep({ studentName: 'Dana', userToken: 'hers' })
  expect(tabLearner.read()).toEqual({ studentName: 'Dana', userToken: 'hers' })
  // Max's entries were removed before Dana's failed to be written, and her own record comes from
  // the tab's sessionStorage.
  expect(device.getItem('userToken')).toBeNull()
  vi.unstubAllGlobals()
})
