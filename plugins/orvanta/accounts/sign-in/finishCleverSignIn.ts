import { takeSignInQuestion } from '#foundation/hosts/signInQuestion.ts'
import { Accretion } from './Accretion.ts'
import { AccretionFactory } from './AccretionFactory.ts'
import { OAUTH_EXCHANGE_TABLE } from './OAUTH_EXCHANGE_TABLE.ts'
import { CodeExchangeServer } from './providers/CodeExchangeServer.ts'
import { RedirectLogin } from './providers/RedirectLogin.ts'
import { SSO_ERROR_CODES } from './SSO_ERROR_CODES.ts'

const { PROVIDERS, EXCHANGEDATA } = OAUTH_EXCHANGE_TABLE
const role = 'STAFF'

/**
 * Takes the code in an address to the school's server, and gives the address at which the signed-in user goes on.
 * Nothing: the page leaves for Clever, or the desktop shell goes on by itself.
 */
export async function finishCleverSignIn(address: string): Promise<string | undefined> {
  const { origin, search, hash } = new URL(address)
  // The answer stands before the route or after it.
  const { code, state } = RedirectLogin.parseCodes(hash.includes('?') ? hash : search)
  const question = takeSignInQuestion()
  if (!code) throw SSO_ERROR_CODES.USER_CANCELLED
  const callBackUrl = `${origin}/${hash.split('?')[0]}`
  // A link that somebody else has written could sign this browser in to their account.
  if (question === null) return beginAnew(callBackUrl)
  if (state !== question) throw SSO_ERROR_CODES.BAD_CREDENTIALS

  const runtimeConfig = { endpoint: EXCHANGEDATA.Clever.endpoint }
  const answer = await new CodeExchangeServer(
    Object.assign(new Accretion(), { runtimeConfig, callBackUrl, role }),
  ).vowSession(code)
  if (!answer) return undefined
  // Somebody without an account gets none: the sign-in page can make one.
  if (!answer.data?.redirectUrl) throw SSO_ERROR_CODES.USER_NOT_FOUND
  const next = new URL(answer.data.redirectUrl, origin)
  return next.origin === origin ? next.href : `${origin}/`
}

/** Clever's own portal sends people here unasked. It knows them, so that they are back at once. */
async function beginAnew(callBackUrl: string): Promise<undefined> {
  const provider = await new AccretionFactory().make(PROVIDERS.CLEVER, { role })
  Object.assign(provider.accretion.runtimeConfig?.urlParts?.query ?? {}, { redirect_uri: callBackUrl })
  void provider.vowSession(true)
}
