/*
 * Plays whole starts of the shell on a MemoryShell, by sending what pages would send and looking
 * at the windows, the messages and whether the shell has ended. A normal start, one that fails, a
 * second start beside the first and the installer's errands are covered.
 */
import { expect, test, vi } from 'vitest'
import { logService } from '#common/LogService.ts'
import { readSettings } from './settings.ts'
import { start } from './start.ts'
import { MemoryShell } from './testing/memoryShell.ts'

const settings = readSettings({})
const fileMessages = ({ sent }: MemoryShell) => sent.filter(([, name]) => name === 'user-selected-file')

test('a start leads from the first-run pages over the splash to the wheel, which gets the file to open', async () => {
  const memory = new MemoryShell({ launchArgs: ['/lessons/angles.ovl'] })
  const ids = () => memory.shell.windows.all().map(({ id }) => id)
  await start(memory.shell, settings)
  expect(ids()).toEqual(['startup'])

  // The page may report its end twice; there must still be one wheel, not two.
  memory.receive('startup', 'startup-finish')
  memory.receive('startup', 'startup-finish')
  await vi.waitFor(() => expect(ids()).toEqual(['wheel']))
  memory.page('wheel', 'navigated')
  await vi.waitFor(() => expect(ids()).toEqual(['wheel', 'splash']))
  const wheel = memory.shell.windows.get('wheel')!
  // The wheel stays hidden behind the splash until its page has loaded.
  expect(wheel.isVisible()).toBe(false)

  memory.page('wheel', 'loaded')
  await vi.waitFor(() => expect(ids()).toEqual(['wheel']))
  expect(wheel.isVisible()).toBe(true)
  // In the work area of 1280 by 750 this leaves 97 pixels to the right of the wheel and 35 below
  // it.
  expect(wheel.getBounds()).toEqual({ x: 1093, y: 625, width: 90, height: 90 })
  expect(fileMessages(memory)).toEqual([['wheel', 'user-selected-file', '/lessons/angles.ovl']])

  // onAllWindowsClosed does nothing in MemoryShell, so the end seen here comes from the wheel's
  // own closing.
  wheel.close()
  expect(memory.hasEnded).toBe(true)
})

test('a start that can’t show the wheel ends', async () => {
  const memory = new MemoryShell()
  const log = vi.spyOn(logService, 'error')
  await start(memory.shell, settings)
  // Replaced after start, so that the first-run page opens and the wheel then fails.
  memory.shell.windows.open = () => Promise.reject(new Error('The browser has ended'))
  memory.receive('startup', 'startup-finish')
  await vi.waitFor(() => expect(memory.hasEnded).toBe(true))
  expect(log).toHaveBeenCalledOnce()
})

test('a later start brings the wheel back from a display that has gone, and hands its file over', async () => {
  const memory = new MemoryShell()
  await start(memory.shell, settings)
  // The one display ends at x 1280, so a wheel at 2500 is out of sight.
  const wheel = memory.addWindow('wheel', { x: 2500, y: 700, width: 90, height: 90 })
  memory.startAgain([], '/home/teacher')
  expect(wheel.getBounds()).toEqual({ x: 1093, y: 625, width: 90, height: 90 })
  // A relative path counts from the folder of the later start, not from that of the running shell.
  memory.startAgain(['maths/angles.ovl'], '/home/teacher')
  expect(fileMessages(memory)).toEqual([['wheel', 'user-selected-file', '/home/teacher/maths/angles.ovl']])
})

// The third case fails inside: system.run throws in MemoryShell. start swallows that and quits all
// the same.
test.each([
  ['beside a running one', { isFirst: false }],
  ['by the installer that removes it', { launchArgs: ['--squirrel-obsolete'] }],
  ['by the installer, without its update program', { launchArgs: ['--squirrel-install'] }],
])('a start %s ends without a window', async (_, options) => {
  const memory = new MemoryShell(options)
  await start(memory.shell, settings)
  expect(memory.hasEnded).toBe(true)
  expect(memory.opened).toEqual([])
})
