/*
 * Runs the main process as `loadMain` wires it, against a shell held in memory. A test adds
 * windows, lets one of them send a message or calls a service in its name, and then reads what the
 * memory has recorded: messages sent, addresses opened, flags, quits. Which window sends matters
 * as much as what it sends, since several tests expect that a message from the wrong kind of page
 * has no effect.
 */
import { expect, test, vi } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import type { SignInChallenge } from '#host/types.ts'
import { loadMain } from './loadMain.ts'
import { readSettings } from './settings.ts'
import { MemoryShell } from './testing/memoryShell.ts'
import type { DeskService } from './windows/Desk.ts'
import type { WebAppWindowService } from './windows/orvanta/orvanta.ts'
import type { WhiteboardWindowService } from './windows/whiteboard/whiteboard.ts'

/**
 * A test that must register something ahead of the application passes its own memory; the others
 * get a fresh one, so that windows and records don't leak between tests.
 */
function loaded(memory = new MemoryShell()): MemoryShell {
  setApplication({ info: memory.shell.app.info, windows: memory.shell.windows })
  loadMain(memory.shell, readSettings({}))
  return memory
}

test('a quit that counters hold closes the session at once and the whiteboard once it is written, and ends when it is repeated', async () => {
  const memory = new MemoryShell()
  let unsaved = true
  // Registered before the application is loaded. It stands for the counters and holds the quit for
  // as long as `unsaved` is true.
  memory.shell.app.onBeforeQuit((quit) => {
    if (unsaved) quit.hold()
  })
  loaded(memory)
  for (const id of ['wheel', 'whiteboard', 'presenter-session']) memory.addWindow(id)
  let isWritten = () => {}
  const written = new Promise<never>((resolve) => {
    // The promise runs this function at once, so `isWritten` is already the real resolver when the
    // whiteboard's page gets the promise below.
    isWritten = () => resolve(undefined as never)
  })
  memory.shell.windows.get('whiteboard')!.page.evaluate = () => written

  memory.receive('wheel', 'app-quit')
  expect(memory.hasEnded).toBe(false)
  // The flag stays set although the quit was held.
  expect(memory.flags.forceQuit).toBe(true)
  const windows = () => memory.shell.windows.all().map(({ id }) => id)
  // The session is gone without any waiting, while the whiteboard stays because its page hasn't
  // answered yet.
  expect(windows()).toEqual(['wheel', 'whiteboard'])
  isWritten()
  // Closing follows the promise, so it can't be seen in the same turn and has to be polled for.
  // The wheel remains until the quit is repeated.
  await expect.poll(windows).toEqual(['wheel'])

  unsaved = false
  memory.shell.app.quit()
  expect(memory.hasEnded).toBe(true)
})

// Hebrew is written from right to left too, yet `he-IL` is expected to be false: the direction of
// the script alone doesn't decide.
test.each([
  ['ar-EG', true],
  ['he-IL', false],
  ['de-DE', false],
])('a system in %s lays the wheel out right to left: %s', (locale, isRTL) => {
  expect(loaded(new MemoryShell({ locale })).flags.isRTL).toBe(isRTL)
})

test('the wheel is asked for an HTTP sign-in, and only it answers; the web application waits unseen', () => {
  const memory = loaded()
  const orvanta = memory.addWindow('orvanta')
  memory.addWindow('wheel')
  const challenge = (id: string): SignInChallenge => {
    return { id, windowId: 'orvanta', source: 'server', origin: 'https://school.example', realm: 'Staff' }
  }
  const credentials = { username: 'i.marin', password: 'geometry7b' }
  memory.challenges.ask(challenge('c1'))
  expect(memory.sent).toEqual([['wheel', 'login-challenge', challenge('c1')]])
  // The challenge concerns this very window, but an answer from it is dropped and leaves the
  // challenge open for the wheel.
  memory.receive('orvanta', 'login-challenge-answer', 'c1', credentials)
  expect(memory.challenges.answered).toEqual([])
  expect(orvanta.isVisible()).toBe(false)

  memory.receive('wheel', 'login-challenge-answer', 'c1', credentials)
  expect(orvanta.isVisible()).toBe(true)
  memory.challenges.ask(challenge('c2'))
  // Null stands for a sign-in without credentials: the challenge is answered with its id alone,
  // and the web application is visible all the same.
  memory.receive('wheel', 'login-challenge-answer', 'c2', null)
  expect(memory.challenges.answered).toEqual([['c1', 'i.marin', 'geometry7b'], ['c2']])
  expect(orvanta.isVisible()).toBe(true)
})

test('Orvanta hides only a web application that is seen, and none that a sign-in was for', async () => {
  const memory = loaded()
  const webApp = memory.addWindow('orvanta', { kind: 'online', hidden: true })
  const press = (staysShown = false) =>
    memory.receive('wheel', 'entity-open', { isOnline: true, tenant: 'https://school.example', staysShown })
  press()
  expect(webApp.isVisible()).toBe(true)
  memory.addWindow('whiteboard')
  // The added millisecond puts this time after the first press even if both fall within the same
  // one. With the whiteboard open, the second press then leaves the web application visible.
  memory.shell.windows.shared.set('whiteboard-showTS', Date.now() + 1)
  press()
  expect(webApp.isVisible()).toBe(true)
  // Takes the whiteboard out of play, so that the next press tests `staysShown` alone.
  memory.shell.windows.get('whiteboard')!.close()
  press(true)
  expect(webApp.isVisible()).toBe(true)
  // Minimised by the task bar.
  vi.spyOn(webApp.page, 'evaluate').mockResolvedValueOnce(true as never)
  const restore = vi.spyOn(webApp, 'restore')
  press()
  // The page is asked first and answers later, so the effect has to be waited for. Its single
  // mocked answer leads to a restore instead of hiding.
  await vi.waitFor(() => expect(restore).toHaveBeenCalledOnce())
  expect(webApp.isVisible()).toBe(true)
  // The mocked answer is used up, so this press finds an ordinary visible window and hides it.
  press()
  await vi.waitFor(() => expect(webApp.isVisible()).toBe(false))
})

// Each page answers the script `true` at once, and any other script by `isSaved`. The first
// attempt to leave is therefore refused, and the second closes both windows and spares the wheel.
test('a sign-out asks and closes the windows beside the web application’s own, too', async () => {
  const memory = loaded()
  let isSaved = false
  for (const id of ['orvanta', 'second'])
    memory.addWindow(id, { kind: 'online' }).page.evaluate = async (script) => (script === 'true' || isSaved) as never
  const desk = memory.service('wheel', 'desk') as DeskService
  expect(await desk.leave()).toBe(false)
  isSaved = true
  expect(await desk.leave()).toBe(true)
  expect(memory.shell.windows.all().map(({ id }) => id)).toEqual(['wheel'])
})

test.each(['session', 'provider'] as const)('a school’s page in a %s window opens no other one', (kind) => {
  const memory = loaded()
  memory.addWindow('school', { kind })
  memory.receive('school', 'entity-open', { isOnline: true, tenant: 'https://elsewhere.example' })
  expect(memory.opened).toEqual([])
})

test.each(['session', 'provider'] as const)('a school’s page in a %s window steers no other one', (kind) => {
  const memory = loaded()
  // Both are open so that a message passed on by mistake would have a receiver and show in `sent`.
  for (const id of ['wheel', 'builder']) memory.addWindow(id)
  memory.addWindow('school', { kind })
  memory.receive('school', 'app-quit')
  memory.receive('school', 'whiteboard-exit')
  memory.receive('school', 'builder-command', { commandType: 'exit', commandOptions: {} })
  expect([memory.quits, memory.sent]).toEqual([0, []])
})

test.each([
  [false, 'online'],
  [true, 'provider'],
])(
  'the page of a sign-in takes the web application’s place only if what was typed there may go: %s',
  async (mayGo, kind) => {
    const memory = loaded()
    const { page } = memory.addWindow('orvanta', { kind: 'online' })
    // The plain `true` succeeds in either case, so the page counts as responsive; only the other
    // question is answered by `mayGo`.
    page.evaluate = async (expression) => (expression === 'true' || mayGo) as never
    const wheel = memory.service('wheel', 'web-app-windows') as WebAppWindowService
    await wheel.openOrvanta({
      tenant: 'https://school.example',
      route: 'register',
      provider: 'register',
      reload: true,
      ignoreNavigation: true,
    })
    // Looked up anew by id, because a page's kind is fixed when its window opens: a window of
    // another kind must be a new one under the same id.
    expect(memory.shell.windows.get('orvanta')!.page.kind).toBe(kind)
  },
)

test.each(['online', 'offline'] as const)(
  'an %s window can’t pass for the one in which a provider was asked',
  (kind) => {
    const memory = loaded()
    memory.addWindow('wheel')
    memory.addWindow('orvanta', { kind })
    // Neither is the result passed to the wheel, nor does the sender's window close.
    memory.receive('orvanta', 'provider-login-result', { code: 'somebody else’s' })
    expect(memory.sent).toEqual([])
    expect(memory.shell.windows.get('orvanta')).toBeDefined()
  },
)

test('a link of the whiteboard opens in the user’s browser, and one to a file beside the lesson here', async () => {
  const memory = loaded()
  const openExternal = vi.spyOn(memory.shell.system, 'openExternal').mockReturnValue()
  let decide: (url: string) => string = () => ''
  vi.spyOn(memory.shell.windows, 'open').mockImplementation(async (id, _, options) => {
    const window = memory.addWindow(id, options)
    // Catches the handler that the service assigns to the window. This must be in place before the
    // window is returned, or `decide` would remain the empty stand-by from above.
    window.page.onNewWindow = (given) => {
      decide = given
    }
    return window
  })
  await (memory.service('wheel', 'whiteboard-window') as WhiteboardWindowService).open('en_US')
  // Denying means that no window opens here; the web address goes to the user's browser instead,
  // exactly once, and the file doesn't.
  expect(['file:///lessons/plan.pdf', 'https://museum.example/'].map(decide)).toEqual(['allow', 'deny'])
  expect(openExternal.mock.calls).toEqual([['https://museum.example/']])
})

test('the session page may change its address until it has navigated', () => {
  const memory = loaded()
  memory.receive('wheel', 'session-url-change')
  // No session window exists yet, so this navigation doesn't end the permission. Once there is
  // one, the same two steps do.
  memory.page('presenter-session', 'navigated')
  expect(memory.flags.changingUrl).toBe(true)

  memory.addWindow('presenter-session')
  memory.receive('wheel', 'session-url-change')
  memory.page('presenter-session', 'navigated')
  expect(memory.flags.changingUrl).toBe(false)
})

test('the wheel is answered whether it could be resized or not', () => {
  const memory = loaded()
  // Without a wheel there is nothing to resize and nobody to answer.
  memory.receive('builder', 'wheel-setbound', [250, 250])
  expect(memory.sent).toEqual([])
  const wheel = memory.addWindow('wheel', { x: 1000, y: 600, width: 90, height: 90 })
  memory.receive('wheel', 'wheel-setbound')
  expect(wheel.getBounds()).toEqual({ x: 1000, y: 600, width: 90, height: 90 })
  // The width grows about the middle, 1000 + 45 − 125 = 920, while y is taken as given.
  memory.receive('wheel', 'wheel-setbound', [250, 250], { y: 520 })
  expect(wheel.getBounds()).toEqual({ x: 920, y: 520, width: 250, height: 250 })
  // The message without a size is confirmed as well, although it left the bounds alone.
  expect(memory.sent).toEqual([
    ['wheel', 'wheel-setbound-done'],
    ['wheel', 'wheel-setbound-done'],
  ])
})

test.each([
  ['login-expired', { key: 'SESSION_INVALID' }],
  ['results-viewer-hide', {}],
] as const)('%s comes back to the page that sent it', (name, detail) => {
  const memory = loaded()
  memory.receive('presenter-session', name, detail)
  // Name and details return unchanged, and to the sender alone.
  expect(memory.sent).toEqual([['presenter-session', name, detail]])
})
