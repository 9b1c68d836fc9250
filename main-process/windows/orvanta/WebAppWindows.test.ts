/*
 * Runs WebAppWindows against an in-memory shell in which a test replaces a page's `evaluate` to
 * decide how that page replies. Leaving a window sends two scripts there: first the bare 'true',
 * which shows that the page still responds, then the question whether it may be left. A stub that
 * agrees to the first alone therefore plays a page that holds on to unsaved work.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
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
  // Leaving stamps and shows Orvanta's window before its page is asked, so the whiteboard loses
  // its place on top although nothing was closed.
  expect(isWindowOnTop('whiteboard', windows)).toBe(false)
})

test('before the application ends, a window beside the web application’s own asks about what was typed, too', async () => {
  const memory = new MemoryShell()
  for (const id of ['orvanta', 'second']) memory.addWindow(id, { kind: 'online' })
  let isSaved = false
  // `isSaved` is read at each call, so the same stub refuses in the first round and agrees in the
  // second.
  memory.shell.windows.get('second')!.page.evaluate = async (script) => (script === 'true' || isSaved) as never
  const webApp = new WebAppWindows(memory.shell)
  // Other online windows are asked before Orvanta's own, and the first refusal ends the round, so
  // both windows are still there.
  expect(await webApp.closeAll()).toBe(false)
  expect(memory.shell.windows.all()).toHaveLength(2)
  isSaved = true
  memory.shell.windows.get('orvanta')!.page.evaluate = async () => true as never
  expect(await webApp.closeAll()).toBe(true)
  expect(memory.shell.windows.all()).toEqual([])
})

test('a page that is busy for a while still asks about what was typed', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const memory = new MemoryShell()
  const busy = new Promise((resolve) => setTimeout(resolve, 10_000))
  // Both scripts wait for the same promise. The first is answered after 10 seconds, within the 20
  // that `answers` allows, so the page isn't interrupted and its refusal counts.
  memory.addWindow('orvanta').page.evaluate = async (script) => busy.then(() => script === 'true') as never
  const closing = new WebAppWindows(memory.shell).closeOrvanta()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await closing).toBe(false)
})

test('an empty window opens, as its page leads it on to the sign-in of a cloud; other sites are for the user’s browser', async () => {
  const memory = new MemoryShell()
  const openExternal = vi.spyOn(memory.shell.system, 'openExternal').mockReturnValue()
  let decide: (url: string) => string = () => ''
  // The handler for new windows is registered only after `open` has resolved, so the window
  // returned here must already carry the `onNewWindow` that catches it.
  vi.spyOn(memory.shell.windows, 'open').mockImplementation(async (id, _, options) => {
    const window = memory.addWindow(id, options)
    window.page.onNewWindow = (given) => {
      decide = given
    }
    return window
  })
  setApplication({ info: memory.shell.app.info, windows: memory.shell.windows })
  const school = 'https://school.example'
  await new WebAppWindows(memory.shell).openOrvanta({ tenant: school, route: '' })
  // The second address passes because its host equals that of the opened page; the path plays no
  // part.
  expect(['about:blank', `${school}/orvanta/`, 'https://museum.example/'].map(decide)).toEqual([
    'allow',
    'allow',
    'deny',
  ])
  expect(openExternal.mock.calls).toEqual([['https://museum.example/']])
})
