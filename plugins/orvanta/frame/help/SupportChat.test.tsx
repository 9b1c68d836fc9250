// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { Localization } from '#foundation/locale/Localization.ts'
import { TenantConfigSchema } from '#foundation/records/TenantConfigSchema.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { SupportChat } from '#foundation/support/SupportChat.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { HelpButton } from './HelpButton.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const teacher = UserSchema({ id: '1', userType: 'STAFF', firstName: 'Ioana', lastName: 'Marin', userHash: 'hash' })
const student = UserSchema({ id: '2', userType: 'STUDENT' })
/**
 * The callbacks that were handed to the messenger, by command. The tests call them to play what
 * the messenger would report, such as `onUnreadCountChange`.
 */
const handlers: Record<string, (value?: unknown) => void> = {}
const messenger = vi.fn((command: string, argument?: unknown) => {
  if (typeof argument === 'function') handlers[command] = argument as never
})
const commands = () => messenger.mock.calls.map(([command]) => command)

beforeEach(async () => {
  await Localization.initialize('en-US')
  TenantStore.tenantConfig = TenantConfigSchema({ intercomAppId: 'school-7' })
  messenger.mockClear()
  document.body.innerHTML = '<script></script><div class="intercom-messenger-frame"></div>'
})

// Has to run first: it sees the state before `start`, and at its end it leaves the mock in
// `window.Intercom`, which the later tests listen to.
test('does nothing before it is started; then fetches the messenger and keeps what it is told', () => {
  // Catches the address in an attribute, so that no script is really fetched and the address can
  // still be read.
  vi.spyOn(HTMLScriptElement.prototype, 'src', 'set').mockImplementation(function (this: HTMLScriptElement, address) {
    this.setAttribute('data-address', address)
  })
  expect(SupportChat.startOrStop('/login')).toBe(false)
  expect(window.Intercom).toBeUndefined()
  UserStore.user = null
  SupportChat.start()
  expect(document.querySelector('script')?.dataset.address).toMatch(/school-7$/)
  // Until the script arrives, commands wait in the queue `q`. A visitor's boot carries the app's
  // id and nothing about a person.
  expect(window.Intercom?.q?.[0]).toEqual(['boot', { app_id: 'school-7' }])
  window.Intercom = messenger
})

test('teachers chat everywhere but where they present; visitors on public pages; students never', () => {
  // The calls are cleared first, so this is the first command that `startOrStop` gives for the
  // path.
  const lastCommand = (path: string) => {
    messenger.mockClear()
    SupportChat.startOrStop(path)
    return commands()[0]
  }
  UserStore.user = teacher
  expect([lastCommand('/drive'), lastCommand('/presenter/17')]).toEqual(['boot', 'shutdown'])
  SupportChat.boot()
  expect(messenger).toHaveBeenCalledWith('boot', {
    user_id: '1',
    user_hash: 'hash',
    name: 'Ioana Marin',
    app_id: 'school-7',
    hide_default_launcher: true,
  })
  UserStore.user = null
  expect([lastCommand('/login'), lastCommand('/')]).toEqual(['boot', 'shutdown'])
  UserStore.user = student
  // The login page, where a visitor may chat, is closed to a signed-in student.
  expect([lastCommand('/login'), lastCommand('/drive')]).toEqual(['shutdown', 'shutdown'])
})

test('the header’s button opens and closes the messenger and counts what is unread', async () => {
  const holder = document.createElement('div')
  UserStore.user = teacher
  // Has to come before the render, since `IntercomButton` draws nothing while the store is
  // inactive.
  SupportChat.boot()
  await act(async () => createRoot(holder).render(<HelpButton />))
  const button = holder.querySelector<HTMLElement>('.ov-intercom-button')!
  expect(holder.querySelector('.badge')).toBeNull()
  await act(async () => handlers.onUnreadCountChange?.(3))
  expect(holder.querySelector('.badge')?.textContent).toBe('3')

  messenger.mockClear()
  act(() => button.click())
  act(() => button.click())
  expect(commands()).toEqual(['show', 'hide'])

  act(() => button.click())
  await act(async () => handlers.onHide?.())
  act(() => button.click())
  // The messenger was shown by the third press and then closed from its own side. The next press
  // must show it again, not hide it, so `onHide` has to reach the store that the button goes by.
  expect(commands().slice(2)).toEqual(['show', 'show'])
})

test('a visitor confirms to be grown up each time the messenger opens', async () => {
  UserStore.user = null
  SupportChat.boot()
  const prompt = () => document.querySelector('.intercom-messenger-frame > .age-verification')
  // The `input` confirms: the prompt empties and no command follows. The `button` declines, which
  // hides the messenger.
  for (const answer of ['input', 'button'] as const) {
    messenger.mockClear()
    // The prompt's code is imported on demand. Awaiting the same module inside `act` lets it
    // arrive and render before the text is read.
    await act(async () => {
      handlers.onShow?.()
      await import('#foundation/support/IntercomAgeVerification.tsx')
    })
    expect(prompt()?.textContent).toContain('18 years')
    await act(async () => prompt()?.querySelector<HTMLElement>(answer)?.click())
    expect(prompt()?.textContent).toBe('')
    expect(commands()).toEqual(answer === 'button' ? ['hide'] : [])
    await act(async () => handlers.onHide?.())
    // Closing takes the prompt away altogether, which lets the second round of the loop ask again.
    expect(prompt()).toBeNull()
  }
})
