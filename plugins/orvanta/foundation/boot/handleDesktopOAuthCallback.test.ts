// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { askSignInQuestion } from '../hosts/signInQuestion.ts'
import * as controller from '../users/UserController.ts'
import { handleDesktopOAuthCallback } from './handleDesktopOAuthCallback.ts'

// The mocked module's functions return undefined until beforeEach gives the token request an
// answer.
vi.mock('../users/UserController.ts')

const onOAuthLoginComplete = vi.fn()
const token = { data: { deviceAccessToken: 'token' } }

beforeEach(() => {
  onOAuthLoginComplete.mockClear()
  Object.assign(globalThis, { desktop: DesktopBridge })
  // Set anew before each test, since some tests below empty the device's name or delete the login
  // service.
  Object.assign(DesktopBridge, {
    deviceId: 'board-7',
    loginService: { isAuthenticated: () => false, onOAuthLoginComplete },
  })
  vi.mocked(controller.generateUserDeviceToken).mockResolvedValue(token as never)
})

/**
 * Changes the address without loading a page.
 */
const open = (query: string) => window.history.replaceState(null, '', `/orvanta/${query}`)

// A code ends at the next & or # and stays encoded, so 4%2F0Ab arrives as it stands. An error
// takes the whole rest of the address, here with its state. The second case has no state and
// passes because no question has been asked yet, so it must run before the test that asks one.
test.each([
  ['?code=success.user.login&lang=en', [token]],
  ['?lang=en&code=4%2F0Ab#!/', ['4%2F0Ab', undefined]],
  ['?error=access_denied&state=1', [undefined, 'access_denied&state=1']],
])('%s is handed to the shell', async (query, reported) => {
  open(query)
  expect(handleDesktopOAuthCallback()).toBe(true)
  // The token is reported only after its request has settled, which is later than the return.
  await vi.waitFor(() => expect(onOAuthLoginComplete.mock.calls).toEqual([reported]))
})

test('a window that has left for a provider takes only the answer to its own question', async () => {
  askSignInQuestion()
  open('?code=foreign&state=other')
  handleDesktopOAuthCallback()
  // No waiting is needed: a provider's code or an error is reported before the function returns.
  expect(onOAuthLoginComplete).toHaveBeenLastCalledWith(undefined, 'INTERNAL_ERROR')
  // The state comes from a new question, asked while the address is being put together, so this
  // answer fits.
  open(`?code=abc&state=${askSignInQuestion()}`)
  handleDesktopOAuthCallback()
  expect(onOAuthLoginComplete).toHaveBeenLastCalledWith('abc', undefined)
})

test('a device without a name and a refused token are told', async () => {
  open('?code=success.user.login')
  vi.mocked(controller.generateUserDeviceToken).mockRejectedValue('ACCESS_DENIED')
  handleDesktopOAuthCallback()
  await vi.waitFor(() => expect(onOAuthLoginComplete).toHaveBeenLastCalledWith(null, 'ACCESS_DENIED'))
  // An empty name is refused before a token is asked for, so this report comes at once and doesn't
  // repeat ACCESS_DENIED.
  DesktopBridge.deviceId = ''
  handleDesktopOAuthCallback()
  expect(onOAuthLoginComplete).toHaveBeenLastCalledWith(null, 'no-device-id')
})

test('windows without the shell’s sign-in, and ordinary browsers, report nothing', () => {
  open('?code=success.user.login')
  delete DesktopBridge.loginService
  // The address still counts as the end of a sign-in, though nobody is there to be told.
  expect(handleDesktopOAuthCallback()).toBe(true)
  Reflect.deleteProperty(globalThis, 'desktop')
  expect(handleDesktopOAuthCallback()).toBe(false)
  expect(onOAuthLoginComplete).not.toHaveBeenCalled()
})
