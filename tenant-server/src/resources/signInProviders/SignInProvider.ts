import { readFileSync } from 'node:fs'
import { OAUTH_EXCHANGE_TABLE } from '#accounts/sign-in/OAUTH_EXCHANGE_TABLE.ts'
import type { UserType } from '../../auth/users.ts'

/** An outside provider at which the school's users can sign in, as the operator sets it up. */
export interface SignInProvider {
  provider: 'Google' | 'Facebook' | 'Office365' | 'Clever'
  /** The school's name and secret at the provider. */
  clientKey: string
  clientSecret: string
  /** Where the provider takes a code for a token, and where it tells whose token that is. */
  tokenUrl: string
  profileUrl: string
  buttonColorCode?: string
  cleverDistrictId?: string
  /** In the place of Google's own hosts, for the import from Google Classroom. */
  classroomOrigin?: string
  /** Who gets an account by signing in here for the first time; nobody unless named. */
  newAccounts?: readonly UserType[]
}

const REQUIRED = ['provider', 'clientKey', 'clientSecret', 'tokenUrl', 'profileUrl'] as const

/** Reads the providers from a JSON file that only the operator can read. */
export function readSignInProviders(file: string): SignInProvider[] {
  const providers: Partial<SignInProvider>[] = JSON.parse(readFileSync(file, 'utf8'))
  for (const provider of providers) {
    const missing = REQUIRED.filter((field) => typeof provider[field] !== 'string')
    if (missing.length) throw new Error(`${file}: a sign-in provider has no ${missing.join(', ')}`)
  }
  return providers as SignInProvider[]
}

/** What the sign-in window learns of the providers. */
export function describeProviders(providers: readonly SignInProvider[]) {
  return providers.map(({ provider, clientKey, buttonColorCode, cleverDistrictId }) => ({
    authProviderId: OAUTH_EXCHANGE_TABLE.EXCHANGEDATA[provider].id,
    providerName: provider,
    clientKey,
    buttonColorCode,
    cleverDistrictId,
  }))
}
