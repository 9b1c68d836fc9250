import { expect, onTestFinished, test, vi } from 'vitest'
import { MemoryShell } from '../testing/memoryShell.ts'
import { mayClose } from './openWork.ts'

const fail = () => Promise.reject(new Error('no space left on device'))

test.each([
  ['closes when all is written', async () => undefined, undefined, true],
  ['stays when the disk is full and the teacher wants to keep it', fail, false, false],
  ['closes when she gives up what can’t be written', fail, true, true],
  ['closes when its page hangs', () => new Promise(() => {}), undefined, true],
])('a window with work %s', async (_, write, answer, closes) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const memory = new MemoryShell()
  memory.addWindow('whiteboard')
  const window = memory.shell.windows.get('whiteboard')!
  window.page.evaluate = async (script) => (script.includes('writeWork') ? await write() : answer) as never
  const decided = mayClose(window)
  await vi.advanceTimersByTimeAsync(5000)
  expect(await decided).toBe(closes)
})
