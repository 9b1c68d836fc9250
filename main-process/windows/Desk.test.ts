/*
 * Follows a Desk through sign-ins, sign-outs and changes of teacher. handOver gives the desk to a
 * teacher, pause ends a sign-in but leaves the work lying, and leave is the sign-out. The tests
 * look at which windows are told to clear, which are closed, and whom the desk names as owner or
 * holder, also after a restart or a night.
 */
import os from 'node:os'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { allTurnsEnded } from '#common/files/inTurn.ts'
import { MemoryShell } from '../testing/memoryShell.ts'
import { Desk } from './Desk.ts'
import { WebAppWindows } from './orvanta/WebAppWindows.ts'

/**
 * cleared returns the first argument of each message sent since it was last asked, here the list
 * of window ids, and empties the record. Calling it without looking at the result drops what
 * earlier steps have sent.
 */
function open() {
  const memory = new MemoryShell()
  for (const id of ['wheel', 'whiteboard', 'builder']) memory.addWindow(id)
  const desk = new Desk(memory.shell)
  return { memory, desk, cleared: () => memory.sent.splice(0).map(([, , ids]) => ids) }
}

test('a sign-out leaves nothing of the teacher’s on the desk', async () => {
  const { memory, desk, cleared } = open()
  await desk.handOver('maya')
  cleared()
  expect(await desk.leave()).toBe(true)
  expect(cleared()).toEqual([['whiteboard', 'presenter-session']])
  expect(memory.shell.windows.get('builder')).toBeUndefined()
})

test('what lies there when a sign-in ends waits for its teacher, and what was begun since is the next one’s', async () => {
  const { memory, desk, cleared } = open()
  await desk.handOver('maya')
  desk.pause()
  cleared()
  // The same teacher comes back, so nothing is cleared.
  await desk.handOver('maya')
  expect(cleared()).toEqual([])

  desk.pause()
  // The released whiteboard is no longer maya's, so ravi's sign-in clears the session alone.
  desk.release('whiteboard')
  await desk.handOver('ravi')
  expect(cleared()).toEqual([['presenter-session']])

  desk.pause()
  // This lesson is begun after the pause and belongs to whoever signs in next, so it survives
  // maya's sign-in while ravi's things are cleared.
  memory.addWindow('builder')
  await desk.handOver('maya')
  expect(cleared()).toEqual([['whiteboard', 'presenter-session']])
  expect(memory.shell.windows.get('builder')).toBeDefined()
})

test('a colleague isn’t asked about a lesson that isn’t his: it is written for its teacher, and its window closes', async () => {
  const { memory, desk, cleared } = open()
  const builder = memory.shell.windows.get('builder')!
  const holders: unknown[] = []
  // A script that writes the work notes who holds the builder at that moment and gives a true
  // answer, the list's new length. The holder must still be maya then, or her lesson would be
  // written as ravi's.
  builder.page.evaluate = async (script) =>
    (script.includes('writeWork') && holders.push(desk.getHolder('builder'))) as never
  await desk.handOver('maya')
  desk.pause()
  cleared()
  await desk.handOver('ravi')
  expect(holders).toEqual(['maya'])
  expect(memory.shell.windows.get('builder')).toBeUndefined()
  expect(cleared()).toEqual([['whiteboard', 'presenter-session']])
})

test.each([
  ['at the wheel', false, ['new']],
  ['on the web application’s page', true, ['orvanta', 'new']],
])(
  'a colleague who signs in %s finds no window of the web application with its teacher’s data',
  async (_, isOnPage, left) => {
    const { memory, desk } = open()
    const { windows } = memory.shell
    windows.shared.set('user', { tenant: 'https://hill.example' })
    const request = async () => ({ body: { data: { id: 'ravi' } } })
    Object.assign(memory.shell, { net: { request } })
    desk.closeWebApp = (isMeant) => new WebAppWindows(memory.shell).closeAll(isMeant)
    await desk.handOver('maya')
    // These two are open before the pause and so maya's; "new" comes after it and stays in both
    // cases. The page on which ravi signs in, "orvanta", stays when the sign-in happens there.
    for (const id of ['orvanta', 'second']) memory.addWindow(id, { kind: 'online' })
    desk.pause()
    memory.addWindow('new', { kind: 'online' })
    expect(await desk.handOver('ravi', isOnPage)).toBe(true)
    const webWindows = windows.all().filter(({ page }) => page.kind === 'online')
    expect(webWindows.map(({ id }) => id)).toEqual(left)
  },
)

test('without a sign-in a computer is still its only teacher’s, until a colleague has used it or she signs out', async () => {
  const { memory, desk } = open()
  const userData = await FileSystemUtils.createTempDirectory()
  onTestFinished(() => FileSystemUtils.removeDirectory(userData))
  // A new Desk can know the owner just from what the old one wrote, so this test needs a real
  // folder of its own.
  Object.assign(memory.shell.app.info.paths, { userData })
  const startAgain = async () => {
    // Writing may still be under way; without this wait the new Desk could read the state before
    // it.
    await allTurnsEnded()
    return new Desk(memory.shell).getOwner()
  }
  await desk.handOver('maya')
  desk.pause()
  expect([desk.getOwner(), await startAgain()]).toEqual(['maya', 'maya'])

  await desk.leave()
  expect([desk.getOwner(), await startAgain()]).toEqual([undefined, undefined])

  // Two teachers have now used the computer, so after the pause it can't be told whose it is,
  // although maya was the last.
  await desk.handOver('ravi')
  await desk.handOver('maya')
  expect(desk.getOwner()).toBe('maya')
  desk.pause()
  expect([desk.getOwner(), await startAgain()]).toEqual([undefined, undefined])
})

test('while the school can’t be reached, a computer that colleagues use too is whose sign-in it has kept', async () => {
  const { desk } = open()
  await desk.handOver('ravi')
  await desk.handOver('maya')
  desk.pause()
  desk.noteKeptSignIn(true)
  expect(desk.getOwner()).toBe('maya')

  desk.noteKeptSignIn(false)
  // The owner is unknown without a kept sign-in, but what lies on the whiteboard is still maya's.
  expect([desk.getOwner(), desk.getHolder('whiteboard')]).toEqual([undefined, 'maya'])
  desk.noteKeptSignIn(true)
  await desk.leave()
  expect(desk.getOwner()).toBeUndefined()
})

test('a sign-in is left behind when nobody has used it for a night', () => {
  const uptime = vi.spyOn(os, 'uptime')
  onTestFinished(() => uptime.mockRestore())
  const { desk } = open()
  const isLeftAt = (hour: number) => {
    // uptime counts seconds, so the hours are those since the computer was started, not the time
    // of day.
    uptime.mockReturnValue(hour * 3600)
    return desk.isLeftBehind()
  }
  // This first call sets the beginning at hour 8; its answer doesn't matter.
  isLeftAt(8)
  desk.noteKeptSignIn(false)
  expect(isLeftAt(16)).toBe(false)
  desk.noteKeptSignIn(true)
  // Asked at hour 24 the sign-in still counts as used, at hour 32 no longer.
  expect([isLeftAt(24), isLeftAt(32)]).toEqual([false, true])
})
