import { isUntrusted } from '#common/isUntrusted.ts'
import { i18n } from '#common/shell/i18n.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { REGISTRATION_REFUSALS } from '#tenant-server/contract/registration.ts'

export interface OAuthError {
  header: string
  text: string
}

type LoginTexts = typeof i18n.errors.login

/** Whether the school wants the user to accept its changed terms first. */
export function hasNewTerms(error: unknown): boolean {
  return refusalKey(error) === MESSAGE_KEYS.termsNotAccepted
}

/** Why no school was found at an address. */
export function explainSilence(error: unknown): string {
  const { tenantNotFound, untrusted } = i18n.errors.login
  return isUntrusted(error) ? untrusted : tenantNotFound
}

/** Why the school didn't let the user in, or that it can't be reached. */
export function explainRefusal(error: unknown): string {
  const texts = i18n.errors.login
  const key = refusalKey(error)
  if (key === undefined) return isUntrusted(error) ? texts.untrusted : texts.unreachable
  return refusals[key]?.(texts) ?? texts.oauthErrors.default.text
}

/** What to show when the sign-in at a provider hasn't worked. */
export function oauthErrorOf(error?: unknown): OAuthError {
  const texts = i18n.errors.login
  const explanation = refusals[refusalKey(error) ?? '']?.(texts)
  const { header, text } = texts.oauthErrors.default
  return { header, text: explanation ?? text }
}

const refusals: Record<string, (texts: LoginTexts) => string> = {
  [MESSAGE_KEYS.badCredentials]: ({ badCredentials }) => badCredentials,
  [MESSAGE_KEYS.wrongRole]: ({ wrongRole }) => wrongRole,
  [MESSAGE_KEYS.accountInactive]: ({ accountInactive }) => accountInactive,
  [REGISTRATION_REFUSALS.notActivated]: ({ notActivated }) => notActivated,
  'security.login.userLocked': ({ userLocked }) => userLocked,
  'error.login.directory': ({ directorySilent }) => directorySilent,
  'error.login.directory.settings': ({ directorySettings }) => directorySettings,
  'oauth.account.has.password': ({ accountHasPassword }) => accountHasPassword,
  'oauth.registration.disabled': ({ registrationDisabled }) => registrationDisabled,
}

function refusalKey(error: unknown): string | undefined {
  return error instanceof FailedRequest ? error.responseJSON?.errorMsgKeys?.[0] : undefined
}
