import { expect, test } from 'vitest'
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
