import { expect, onTestFinished, test, vi } from 'vitest'
import { isWindowOnTop, showWindow } from '#common/shell/windowUtils.ts'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { WebAppWindows } from './WebAppWindows.ts'

test('a press on "Whiteboard" brings it back after the web application has asked from under it', async () => {
  const memory = new MemoryShell()
  const { windows } = memory.shell
  for (const id of ['orvanta', 'whiteboard']) memory.addWindow(id)
  const staysWithWork = async (script: string) => (script === 'true') as never
  windows.get('orvanta')!.page.evaluate = staysWithWork
  showWindow('whiteboard', windows)
  expect(await new WebAppWindows(memory.shell).closeOrvanta()).toBe(false)
  expect(isWindowOnTop('whiteboard', windows)).toBe(false)
})

test('a page that is busy for a while still asks about what was typed', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const memory = new MemoryShell()
  const busy = new Promise((resolve) => setTimeout(resolve, 10_000))
  memory.addWindow('orvanta').page.evaluate = async (script) => busy.then(() => script === 'true') as never
  const closing = new WebAppWindows(memory.shell).closeOrvanta()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await closing).toBe(false)
})
