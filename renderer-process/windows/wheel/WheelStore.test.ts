// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'
import { readSettings } from '#main-process/settings.ts'
import { shareSettings } from '#main-process/shareSettings.ts'
import { Desk, registerDesk } from '#main-process/windows/Desk.ts'

// Vitest lifts this call above the imports, so the store and its services get the in-memory host.
// It is the same module from which `memory` and `told` come, so what the tests put there is what
// the store reads.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { BUILDER_COMMANDS, USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { stampWindow } from '#common/shell/windowUtils.ts'
import { INFO_TYPE } from '../../panels/info/INFO_TYPE.ts'
import { LOGIN_EMPTY_STATE, type MenuListPanelProps } from '../../panels/panelProps.ts'
import { panels } from '../../panels/registry.tsx'
import { authService } from '../../services/authService.ts'
import { loginService } from '../../services/loginService.ts'
import { userService } from '../../services/userService.ts'
import { memory, told } from '../../testing/host.ts'
import { leaveDesk } from '../../utils/quit.ts'
import { ConnectionWindow } from '../connections/ConnectionWindow.ts'
import { SessionWindow } from '../session/SessionWindow.ts'
import { WhiteboardWindow } from '../whiteboard/WhiteboardWindow.ts'
import { WheelStore } from './WheelStore.ts'
import { wheelItems } from './wheelItems.tsx'

/**
 * The store reaches these same two objects as `host.windows.shared` and `host.windows.events`, so
 * emitting here runs its handlers at once and the state can be checked on the next line.
 */
const { shared, events } = memory.shell.windows
const user = { id: '1', userLoginId: 'teacher' }
let wheel: WheelStore
/**
 * Read at the moment of each request, so a test can silence the school halfway. It has no effect
 * once a test has provided its own 'school-requests'.
 */
let answers: boolean
let desk: Desk
let closeWebApp: () => Promise<boolean>

beforeEach(() => {
  answers = true
  shareSettings(memory.shell, readSettings({}))
  shared.set('user', null)
  // Emptied in place, since the host writes to this very array and an imported binding can't be
  // assigned.
  told.length = 0
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async () => {
      if (!answers) throw new Error('Nobody answers')
      return { status: 200, body: { data: user } }
    },
  }))
  memory.shell.services.provide('preferences', ['shell'], () => ({ readPreferences: async () => ({}) }))
  closeWebApp = async () => {
    memory.shell.windows.get('orvanta')?.close()
    return true
  }
  const net = {
    // Looks the service up for each request, so a school that a test provides later also answers
    // the desk, which was built before.
    request: (request: object) =>
      (memory.service('wheel', 'school-requests') as SchoolRequests).request(request as never),
  }
  desk = new Desk({ ...memory.shell, net } as never)
  // The arrow reads the variable when it is called. Assigning the function itself would tie the
  // desk to the default, and the tests that set `closeWebApp` later would change nothing.
  desk.closeWebApp = () => closeWebApp()
  registerDesk(memory.shell, desk)
  // These spies must stand before `start()`, which already sets off `createWhiteboard`, the kept
  // sign-in and `goOn`. False from `restoreSession` means that no class takes the screen.
  vi.spyOn(WhiteboardWindow, 'init').mockResolvedValue(undefined)
  vi.spyOn(SessionWindow, 'restoreSession').mockResolvedValue(false)
  vi.spyOn(SessionWindow, 'close').mockResolvedValue()
  memory.addWindow('wheel')
  wheel = new WheelStore()
  wheel.start()
})
afterEach(() => {
  // `events` outlives a test, so a store that stayed attached would go on answering the messages
  // of the tests after it.
  wheel.end()
  for (const id of ['orvanta', 'builder', 'whiteboard']) memory.shell.windows.get(id)?.close()
  vi.restoreAllMocks()
})

/**
 * A short cut past school and desk: no hand-over and no search for a running class. Both halves
 * are needed, as `openPanel` asks `userService`, while `noteConnection` and `takeOverSession` look
 * at the wheel's own state.
 */
function signIn(): void {
  shared.set('user', user)
  wheel.setState({ isLoggedIn: true })
}

/**
 * The items are made anew for each press, so the handler fits the present state. What it begins
 * may go on after the return, hence the `waitFor` in many tests.
 */
function press(name: string): void {
  wheelItems(wheel).find((item) => item.name === name)!.handler!()
}

async function setOnline(value: boolean): Promise<void> {
  // Set before the event, because the event only makes the wheel ask the school; the answer
  // decides. An 'offline' while the school still answers leaves `isOnline` true, and the wait
  // below would run out.
  answers = value
  dispatchEvent(new Event(value ? 'online' : 'offline'))
  await vi.waitFor(() => expect(wheel.state.isOnline).toBe(value))
}

const itemOf = (name: string) => wheelItems(wheel).find((item) => item.name === name)!
/**
 * Drops the name and keeps the arguments, so one 'login-expired' with a key gives
 * [['SESSION_INVALID']], and the length is the number of times it was sent.
 */
const sent = (name: string) => told.filter(([sentName]) => sentName === name).map(([, ...args]) => args)

test('a wheel whose page loads again, as after a crash, finds its teacher signed in and the class that runs', async () => {
  const sessionState = { sessionToken: 't' }
  await wheel.handleLoginComplete()
  // Put into the shared values without an event, so the second store can know it only by reading
  // it itself in `goOn`, after the desk has named a teacher.
  shared.set('sessionState', sessionState)
  const again = new WheelStore()
  again.start()
  onTestFinished(() => {
    again.end()
    // `beforeEach` resets only 'user'. A session left here would be taken up by the next store
    // that finds its teacher signed in.
    shared.set('sessionState', null)
  })
  await vi.waitFor(() => expect(again.state).toMatchObject({ isLoggedIn: true, sessionState }))
})

test('a panel that needs a sign-in follows it, with its own properties', async () => {
  // Poll is in `emptyStates`, so without a user `openPanel` stores it with its properties in
  // `nextPanel` and shows the login panel with the text for polls. The click below skips that text
  // but keeps `nextPanel`, which the completed sign-in then spreads into the state.
  press('Poll')
  expect(wheel.state).toMatchObject({ panel: panels.Login, panelProps: { emptyState: LOGIN_EMPTY_STATE.POLL } })
  wheel.handleEmptyLoginPanelOnLoginClick()
  expect(wheel.state.panelProps).toMatchObject({ emptyState: false })
  await wheel.handleLoginComplete()
  expect(wheel.state).toMatchObject({ isLoggedIn: true, collapsed: true, panel: panels.Poll })
  expect(wheel.state.panelProps).toHaveProperty('onRequestActiveCard', wheel.handleRequestActiveCard)
})

test('whoever signs in to see her own files comes back to them', async () => {
  // Apps has no entry in `emptyStates`, so it opens without a sign-in. `signInForPanel` then
  // remembers it from the state, and for want of an entry the login panel comes without an
  // explanation.
  press('Apps')
  wheel.signInForPanel()
  expect(wheel.state).toMatchObject({ panel: panels.Login, panelProps: { emptyState: false } })
  await wheel.handleLoginComplete()
  expect(wheel.state).toMatchObject({ panel: panels.Apps, panelProps: { onEntityOpen: wheel.handleEntityOpen } })
})

test.each([
  ['opens', false, 1, { panel: false, collapsed: false }],
  ['waits for the class session', true, 0, { panelProps: { infoType: INFO_TYPE.SESSION_IN_PROGRESS } }],
])('after the sign-in that it asked for, the web application %s', async (_, takesTheScreen, opened, state) => {
  // With false, `handleLoginComplete` goes straight on to `openWebApp` and one 'entity-open' is
  // sent. With true it shows an info panel instead, and nothing is sent until the teacher chooses
  // to open the application there.
  vi.mocked(SessionWindow.restoreSession).mockResolvedValue(takesTheScreen)
  press('Orvanta')
  expect(wheel.state).toMatchObject({ panel: panels.Login, panelProps: { emptyState: false } })
  await wheel.handleLoginComplete()
  expect(wheel.state).toMatchObject(state)
  expect(sent('entity-open')).toHaveLength(opened)
})

test.each([
  ['Class', null],
  ['End session', { sessionToken: 't' }],
])('a school that no longer knows the teacher is believed, and “%s” asks for a sign-in', async (_, running) => {
  signIn()
  // With a token, "Class" shows the running session. When the sign-in ends, `leaveClassSession`
  // clears the session before `showClassPanel` asks for it, so both rows end with the classes as
  // the panel to follow.
  events.emit('session-state', running)
  press('Class')
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async () => ({ status: 401, body: { errorMsgKeys: ['SESSION_INVALID'] } }),
  }))
  await expect(userService.getUser(true)).rejects.toThrow()
  expect(sent('login-expired')).toEqual([['SESSION_INVALID']])
  // Each request that was refused tells it.
  for (const _ of [1, 2]) memory.deliver('wheel', 'login-expired', ['SESSION_INVALID'])
  await vi.waitFor(() => expect(wheel.state).toMatchObject({ isLoggedIn: false, panel: panels.Login }))
  // The wait above is met as soon as the first message has been handled. This turn of the event
  // loop lets the second finish too; it must find the login panel open and leave it and
  // `nextPanel` alone.
  await new Promise((resolve) => setTimeout(resolve))
  expect(wheel.state.panel).toBe(panels.Login)
  expect(wheel.nextPanel).toMatchObject({ panel: panels.Class })
  expect(userService.isLoggedIn).toBe(false)
})

test.each([true, false])(
  'the page of the class session hears whether the device is signed in again: %s',
  async (isBack) => {
    signIn()
    // True makes `handleSessionExpired` return before it changes anything, so `isLoggedIn` stays
    // true. False runs it to the end. Either way 'sign-in-renewed' carries the resulting value to
    // the page that waits.
    const again = vi.spyOn(authService, 'signInAgain').mockResolvedValue(isBack)
    onTestFinished(() => again.mockRestore())
    expect(await loginService.signInAgain()).toBe(isBack)
    expect(wheel.state.isLoggedIn).toBe(isBack)
  },
)

describe('the next teacher', () => {
  const clear = vi.fn(async () => {})
  beforeEach(() => {
    clear.mockClear()
    vi.spyOn(WhiteboardWindow, 'clear').mockImplementation(clear)
    memory.addWindow('whiteboard')
  })
  // Changes only whom the school names. The wheel learns of it at its next `getUser(true)`, in
  // `handleLoginComplete` or `followWebApp`.
  const letIn = (id: string) =>
    memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
      request: async () => ({ status: 200, body: { data: { ...user, id } } }),
    }))
  const signInAs = (id: string) => {
    letIn(id)
    return wheel.handleLoginComplete()
  }
  const endSignIn = async () => {
    memory.deliver('wheel', 'login-expired', ['SESSION_INVALID'])
    // The handler waits for the device's own sign-in and for the desk before it sets `isLoggedIn`,
    // so the next sign-in must not begin until this shows.
    await vi.waitFor(() => expect(wheel.state.isLoggedIn).toBe(false))
  }
  const signOut = async () => {
    // The menu panel has to be open, since the callback for a finished sign-out is taken from its
    // properties.
    press('Menu List')
    expect(await desk.leave()).toBe(true)
    ;(wheel.state.panelProps as MenuListPanelProps).onLogoutComplete!()
  }

  test('finds neither web application nor whiteboard of a sign-in that has ended; the same one finds both', async () => {
    await signInAs('1')
    memory.addWindow('orvanta', { kind: 'online' })
    await endSignIn()
    await signInAs('1')
    expect(clear).not.toHaveBeenCalled()
    expect(memory.shell.windows.get('orvanta')).toBeDefined()
    await signInAs('2')
    expect(clear).toHaveBeenCalledOnce()
    expect(memory.shell.windows.get('orvanta')).toBeUndefined()
  })

  test('is signed out again when he stays with what the first one typed, which he could not save', async () => {
    await signInAs('1')
    memory.addWindow('orvanta', { kind: 'online' })
    await endSignIn()
    // Leaves Poll waiting in `nextPanel`. As the desk refuses the hand-over, `handleLoginComplete`
    // must drop it and show the ring, not open Poll for someone who has been signed out again.
    press('Poll')
    closeWebApp = async () => false
    await signInAs('2')
    expect(memory.shell.windows.get('orvanta')).toBeDefined()
    expect(clear).not.toHaveBeenCalled()
    expect(userService.isLoggedIn).toBe(false)
    expect(wheel.state).toMatchObject({ isLoggedIn: false, panel: false, collapsed: false })
    await signInAs('1')
    expect(memory.shell.windows.get('orvanta')).toBeDefined()
  })

  test('does not go on as the first one, who has signed in on her page to save what she typed', async () => {
    await signInAs('1')
    memory.addWindow('orvanta', { kind: 'online' })
    await endSignIn()
    closeWebApp = async () => {
      const page = memory.shell.windows.get('orvanta')
      // The condition matters for the second `signInAs('2')`: the page is gone by then, so the
      // school goes on naming '2' and the hand-over succeeds.
      if (page) letIn('1')
      page?.close()
      return true
    }
    await signInAs('2')
    expect(wheel.state.isLoggedIn).toBe(false)
    expect(userService.isLoggedIn).toBe(false)
    await signInAs('2')
    expect(await userService.getUser()).toMatchObject({ id: '2' })
  })

  test.each([
    ['Class', false],
    ['Menu List', false],
    ['Menu List', true],
  ])(
    'may sign in on the web application’s page, and then has the wheel too; %s, which was open, shows nothing of the first one’s',
    async (item, hasEnded) => {
      await signInAs('1')
      if (hasEnded) await endSignIn()
      // Pressed before the web application's window exists; with that window open, "Class" would
      // give the info panel instead of the classes whose closing is tested here.
      press(item)
      memory.addWindow('orvanta', { kind: 'online' })
      const forget = vi.spyOn(authService, 'forgetDevice')
      onTestFinished(() => forget.mockRestore())
      letIn('2')
      memory.deliver('wheel', 'web-app-changed', [])
      await vi.waitFor(() => expect(wheel.state).toMatchObject({ isLoggedIn: true, panel: false, collapsed: false }))
      // The device's kept sign-in belongs to the first teacher. Unless it is forgotten, a later
      // `signInAgain` could bring her back during the second one's lesson.
      expect(forget).toHaveBeenCalledOnce()
      expect(await userService.getUser()).toMatchObject({ id: '2' })
      expect(clear).toHaveBeenCalledOnce()
      // Nor does it close when she signs in at the wheel as well.
      await signInAs('2')
      expect(memory.shell.windows.get('orvanta')).toBeDefined()
    },
  )

  test('is signed out again on that page, too, when he stays with what the first one typed in a second window', async () => {
    await signInAs('1')
    memory.addWindow('second', { kind: 'online' })
    onTestFinished(() => memory.shell.windows.get('second')!.close())
    await endSignIn()
    memory.addWindow('orvanta', { kind: 'online' })
    closeWebApp = async () => false
    letIn('2')
    // Sets aside what the earlier steps told, so that the 'sign-in-kept' awaited below must come
    // from this attempt.
    told.length = 0
    memory.deliver('wheel', 'web-app-changed', [])
    await vi.waitFor(() => expect(sent('sign-in-kept')).not.toEqual([]))
    await vi.waitFor(() => expect(userService.isLoggedIn).toBe(false))
    expect(wheel.state.isLoggedIn).toBe(false)
    expect(desk.getOwner()).toBe('1')
  })

  test('clears away a whiteboard that could not become a file when the first one signed out', async () => {
    await signInAs('1')
    await signOut()
    await signInAs('2')
    // Once for the sign-out and once for the next teacher, as no 'whiteboard-exit' came in
    // between. The test further down sends one, and there the second clearing doesn't happen.
    expect(clear).toHaveBeenCalledTimes(2)
  })

  test('finds the first one still there when she has stayed with her lesson at the question of her sign-out', async () => {
    await signInAs('1')
    memory.addWindow('builder')
    memory.addWindow('orvanta', { kind: 'online' })
    // Not awaited, because it can't finish before the builder's answer, which this test gives
    // itself. The answer in turn has to wait until the command has been sent.
    const leaving = leaveDesk()
    await vi.waitFor(() => expect(sent('builder-command')).toHaveLength(1))
    const { failure } = BUILDER_COMMANDS.EXIT
    memory.deliver('wheel', 'builder-answer', [{ eventType: failure, eventData: { error: USER_CANCELLED } }])
    expect(await leaving).toBe(false)
    expect(desk.getOwner()).toBe('1')
    expect(['builder', 'orvanta'].filter((id) => !memory.shell.windows.get(id))).toEqual([])
  })

  test.each([
    ['a sign-out', signOut],
    ['a sign-in that has ended', endSignIn],
  ])('keeps what was written after %s and before the own sign-in', async (_, leave) => {
    await signInAs('1')
    await leave()
    memory.receive('whiteboard', 'whiteboard-exit')
    // A sign-out has already cleared the whiteboard once by itself; only calls from the second
    // teacher's sign-in are to count.
    clear.mockClear()
    await signInAs('2')
    expect(clear).not.toHaveBeenCalled()
  })
})

test('closing the ring forgets what was to follow the sign-in', () => {
  press('Poll')
  // `toggleMenu` drops `nextPanel` only when it collapses the wheel, and the login panel has
  // already set `collapsed`, so it takes one press to open the ring and another to close it.
  wheel.toggleMenu()
  wheel.toggleMenu()
  expect(wheel.nextPanel).toBe(false)
})

test.each(['Class', 'Send', 'Poll'])('%s isn’t there while the web application is open', (name) => {
  signIn()
  memory.addWindow('orvanta')
  press(name)
  expect(wheel.state).toMatchObject({ panel: panels.Info, panelProps: { infoType: INFO_TYPE.OV_OPEN } })
})

test.each([
  ['Poll', {}, panels.Poll],
  ['Class', {}, panels.Class],
  ['Class', { sessionToken: 'running' }, panels.ClassSession],
])('the web application’s end leads on to the panel that had to wait for it: %s %o', (name, sessionState, panel) => {
  signIn()
  events.emit('session-state', sessionState)
  const window = memory.addWindow('orvanta')
  press(name)
  // Closed before the message, since the handler asks whether the window is still there. In the
  // last row `showNextPanel` passes Class on to `showClassPanel`, which finds the token 'running'
  // and opens the session instead of the classes.
  window.close()
  memory.deliver('wheel', 'web-app-changed', [])
  expect(wheel.state).toMatchObject({ panel, collapsed: true })
})

test('a class that was begun in the web application goes on at the wheel once that is closed, but not after a sign-out', async () => {
  const restoreSession = vi.mocked(SessionWindow.restoreSession).mockResolvedValue(true)
  await wheel.handleLoginComplete()
  // The sign-in has looked for a class too, and that call must not count.
  restoreSession.mockClear()
  const closed = async () => {
    memory.addWindow('orvanta').close()
    memory.deliver('wheel', 'web-app-changed', [])
    await desk.getTeacher()
  }
  await closed()
  await vi.waitFor(() => expect(restoreSession).toHaveBeenCalledOnce())
  // Not awaited, so that the window closes during the sign-out. The wheel's `isLoggedIn` is still
  // true then, and what holds `takeOverSession` back is the desk, which no longer names a teacher.
  const left = desk.leave()
  await closed()
  await left
  expect(restoreSession).toHaveBeenCalledOnce()
})

test('whoever signs in while the class of the one before was still being looked for gets their own', async () => {
  // A search that never ends keeps `restoring` set, and `restoreClassSession` would hand that
  // promise to the next teacher as well. Leaving the desk has to reset it, which the second call
  // and `isRestoring` prove.
  const restoreSession = vi.mocked(SessionWindow.restoreSession).mockReturnValue(new Promise(() => {}))
  void wheel.handleLoginComplete()
  await vi.waitFor(() => expect(restoreSession).toHaveBeenCalledOnce())
  await desk.leave()
  restoreSession.mockResolvedValue(true)
  await wheel.handleLoginComplete()
  expect(restoreSession).toHaveBeenCalledTimes(2)
  expect(wheel.state.isRestoring).toBe(false)
})

test('after a sign-out the strip doesn’t come back for what the closing session still tells', async () => {
  const { promise, resolve } = withResolvers<void>()
  // While this promise is open, `isLeavingSession` stays true and the wheel ignores each
  // 'session-state', such as the one with 'left'.
  vi.mocked(SessionWindow.close).mockReturnValue(promise)
  const handleSessionStateUpdated = vi.spyOn(ConnectionWindow, 'handleSessionStateUpdated').mockReturnValue()
  await wheel.handleLoginComplete()
  await desk.leave()
  events.emit('session-state', { sessionToken: 'left' })
  expect(wheel.state.sessionState).toBeNull()
  resolve()
  // The flag falls a little after `resolve()`, so the event is sent again at each try until one
  // gets through. The tries before are dropped ahead of `ConnectionWindow`, which therefore hears
  // of 'next' exactly once.
  await vi.waitFor(() => {
    events.emit('session-state', { sessionToken: 'next' })
    expect(wheel.state.sessionState).toEqual({ sessionToken: 'next' })
  })
  expect(handleSessionStateUpdated.mock.calls).toEqual([[{ sessionToken: 'next' }]])
})

test('a school that doesn’t answer is named instead of an empty window', async () => {
  signIn()
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: () => Promise.reject(new Error('refused')),
  }))
  press('Orvanta')
  await vi.waitFor(() => expect(wheel.state).toMatchObject({ panelProps: { infoType: INFO_TYPE.NO_SCHOOL } }))
  // `openWebApp` asks the school before it sends the message, so the refusal leads to the info
  // panel and no window is requested.
  expect(sent('entity-open')).toEqual([])
})

test('who is about to sign in needn’t when the school knows this device again', async () => {
  const signInAgain = vi.spyOn(authService, 'signInAgain').mockResolvedValue(true)
  // Showing the login panel also starts `signInAgain`. The panel is already in the state when the
  // device's answer arrives, so `tryKeptSignIn` completes the sign-in as if it had been typed, and
  // Poll follows.
  press('Poll')
  await vi.waitFor(() => expect(wheel.state).toMatchObject({ isLoggedIn: true, panel: panels.Poll }))
  signInAgain.mockRestore()
})

test('without a network the web application is explained away until the network returns', async () => {
  signIn()
  await setOnline(false)
  press('Orvanta')
  expect(wheel.state).toMatchObject({ panel: panels.Info, panelProps: { infoType: INFO_TYPE.NO_NETWORK } })
  await setOnline(true)
  expect(wheel.state).toMatchObject({ panel: false, collapsed: false })
})

test('a school on this computer stays without a network, and one that comes back by itself is noticed', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  signIn()
  // Sent by hand, as `setOnline(false)` would also silence the school. Advancing by 0 lets the
  // pending answers come in without reaching the next timed attempt.
  dispatchEvent(new Event('offline'))
  await vi.advanceTimersByTimeAsync(0)
  expect(wheel.state.isOnline).toBe(true)
  answers = false
  dispatchEvent(new Event('offline'))
  await vi.advanceTimersByTimeAsync(0)
  expect(wheel.state.isOnline).toBe(false)
  answers = true
  await vi.advanceTimersByTimeAsync(5000)
  expect(wheel.state.isOnline).toBe(true)

  // So is another one, at which the teacher has just signed in.
  answers = false
  dispatchEvent(new Event('offline'))
  await vi.advanceTimersByTimeAsync(0)
  answers = true
  // No five seconds pass here: `handleLoginComplete` itself has the connection checked when the
  // wheel counts as offline.
  await wheel.handleLoginComplete()
  await vi.advanceTimersByTimeAsync(0)
  expect(wheel.state.isOnline).toBe(true)
})

test('the badge on Class counts students only in a session', async () => {
  signIn()
  // False means no badge at all, while 0 is a session that nobody has joined yet. Offline gives
  // false again, although the session is still in the state.
  expect(itemOf('Class').count).toBe(false)
  events.emit('session-state', { sessionToken: 't', sessionCode: '482917', connectedStudents: [] })
  expect(itemOf('Class').count).toBe(0)
  await setOnline(false)
  expect(itemOf('Class').count).toBe(false)
})

test('going offline closes the running session’s panel', async () => {
  signIn()
  events.emit('session-state', { sessionToken: 't', sectionId: '7b' })
  press('Class')
  expect(wheel.state).toMatchObject({ panel: panels.ClassSession, panelProps: { classId: '7b' } })
  await setOnline(false)
  expect(wheel.state).toMatchObject({ panel: false, collapsed: false })
})

test.each([
  ['closes a panel', () => press('Apps'), { panel: false, collapsed: true }],
  ['leads from the session to the classes', () => press('Class'), { panel: panels.Class }],
  ['leaves the recorder within reach', () => wheel.setState({ recorder: true }), { panel: false, collapsed: false }],
])('the end of a session %s', (_, open, state) => {
  // The end counts only after a session with a token, so one is begun first. `closePanel` then
  // sets `collapsed` to the opposite of `recorder`, which explains the different first and last
  // rows.
  signIn()
  events.emit('session-state', { sessionToken: 't' })
  open()
  events.emit('session-state', null)
  expect(wheel.state).toMatchObject(state)
})

test('a card counts only from the window on top and until that closes, and answers who asked for it', async () => {
  const answer = wheel.handleRequestActiveCard()
  const report = (sender: string) =>
    memory.deliver('wheel', 'active-card', [{ card: { id: sender }, index: 1, sender }])
  memory.addWindow('whiteboard')
  stampWindow('whiteboard')
  // The builder isn't on top, so its report is dropped and the request stays open for the
  // whiteboard's. Later 'builder-closed' changes nothing either, because the card came from
  // another window.
  report('builder')
  expect(wheel.state.activeCard).toBe(false)
  report('whiteboard')
  expect(await answer).toEqual({ card: { id: 'whiteboard' }, index: 1 })
  memory.deliver('wheel', 'builder-closed', [])
  expect(wheel.state.activeCard).toEqual({ id: 'whiteboard' })
  memory.deliver('wheel', 'whiteboard-exited', [])
  expect(wheel.state.activeCard).toBe(false)
})

test('Pen and Whiteboard start, hide and swap the whiteboard once it is ready', () => {
  const steps: string[] = []
  let isOnTop = false
  vi.spyOn(WhiteboardWindow, 'isWindowOnTop').mockImplementation(() => isOnTop)
  for (const name of ['hide', 'restore', 'showAsDesktop', 'showAsWhiteboard'] as const) {
    vi.spyOn(WhiteboardWindow, name).mockImplementation(async () => {
      steps.push(name)
      // Set before the function first yields, so the very next press already sees whether the
      // whiteboard is on top.
      isOnTop = name !== 'hide'
    })
  }
  expect(itemOf('Pen')).toMatchObject({ loading: true, icon: expect.stringContaining('dim') })
  press('Pen')
  expect(steps).toEqual([])
  memory.deliver('wheel', 'whiteboard-ready', [])
  press('Pen')
  press('Pen')
  expect(wheel.state.selectedItem).toBe('')
  // Hiding has emptied `selectedItem`, so this press begins anew with `showAsDesktop` and not
  // `restore`. "Whiteboard" after it is another mode, so it swaps the view although the window is
  // on top.
  press('Pen')
  press('Whiteboard')
  expect(steps).toEqual(['showAsDesktop', 'hide', 'showAsDesktop', 'showAsWhiteboard'])
})

test('the recorder starts, pauses, goes on and stops', () => {
  memory.deliver('wheel', 'recorder-mode', [])
  expect(wheel.state).toMatchObject({ recorder: true, halfWheel: true, collapsed: false })
  // The same button gives start, pause and resume in turn. 'recorder-mode-end' comes neither from
  // it nor from the stop, but from `toggleMenu`, when that switches `recorder` off.
  for (let press = 0; press < 3; press++) wheel.recorder.handleRecordingDidClick()
  wheel.recorder.handleStopRecordingDidClick()
  wheel.toggleMenu()
  expect(told.map(([name]) => name).filter((name) => name.startsWith('recorder'))).toEqual([
    'recorder-start',
    'recorder-pause',
    'recorder-resume',
    'recorder-stop',
    'recorder-mode-end',
  ])
  expect(wheel.state).toMatchObject({ recorder: false, collapsed: false })
})
