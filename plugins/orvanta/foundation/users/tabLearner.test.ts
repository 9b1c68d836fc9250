// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { LegacyStorageHelper } from '../utils/StorageHelper.ts'
import { tabLearner } from './tabLearner.ts'

test('a child learns at a device that is full, and the next tab doesn’t go on as the child before', () => {
  tabLearner.keep({ studentName: 'Max', userToken: 'his' })
  vi.spyOn(LegacyStorageHelper, 'setValue').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  tabLearner.keep({ studentName: 'Dana', userToken: 'hers' })
  expect(tabLearner.read()).toEqual({ studentName: 'Dana', userToken: 'hers' })
  sessionStorage.clear()
  expect(tabLearner.read().userToken).toBeUndefined()
})
