import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { answersSignInQuestion } from '../hosts/signInQuestion.ts'
import { generateUserDeviceToken } from '../users/UserController.ts'

const SIGNED_IN = 'success.user.login'

/** Hands the result of a sign-in at an outside provider to the desktop shell. True: the address carries one. */
export function handleDesktopOAuthCallback(): boolean {
  if (!DesktopBridge.isEmbeddedInsideDesktop()) return false
  const code = /[?&]code=([^&#]*)/.exec(location.href)?.[1]
  const error = /\?error=(.*)/s.exec(location.href)?.[1]
  if (code === undefined && error === undefined) return false
  // An address that somebody else has written could sign this user in to another account.
  const isForeign = code !== undefined && code !== SIGNED_IN && !answersSignInQuestion(location.href)
  if (DesktopBridge.isDesktopApp()) void (isForeign ? report(undefined, 'INTERNAL_ERROR') : report(code, error))
  return true
}

async function report(code?: string, error?: string): Promise<void> {
  const { loginService, deviceId } = DesktopBridge
  if (code !== SIGNED_IN) return loginService?.onOAuthLoginComplete(code, error)
  if (!deviceId) return loginService?.onOAuthLoginComplete(null, 'no-device-id')
  await generateUserDeviceToken(deviceId, deviceId).then(
    (token) => loginService?.onOAuthLoginComplete(token),
    (failure) => loginService?.onOAuthLoginComplete(null, failure),
  )
}
