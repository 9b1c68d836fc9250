/*
 * Makes the window picker fail to open and checks that the error reaches the caller instead of
 * being returned as a reason.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

vi.mock('../host.ts', () => import('../testing/host.ts'))

import { memory } from '../testing/host.ts'
import { recorderService } from './recorderService.ts'

test('a window picker that can’t open is no choice of the teacher’s, who hears of it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  memory.shell.services.provide('capture', ['shell'], () => ({
    openWindow: () => Promise.reject(new Error('No display is lit')),
  }))
  // Attached before the timers run, since a rejection during them would otherwise find no handler.
  const isTold = expect(recorderService.recordVideoWindow()).rejects.toThrow('No display is lit')
  await vi.runAllTimersAsync()
  await isTold
})
