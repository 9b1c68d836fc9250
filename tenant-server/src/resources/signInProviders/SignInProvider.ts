import { dirname, resolve } from 'node:path'
import { z } from 'zod'
import { OAUTH_EXCHANGE_TABLE } from '#accounts/sign-in/OAUTH_EXCHANGE_TABLE.ts'
import type { UserType } from '../../auth/users.ts'
import { readSettingsFile, readText } from '../../readSettingsFile.ts'
import { readMetadata } from '../authProviders/readMetadata.ts'

/** An outside provider at which the school's users can sign in, as the operator sets it up. */
export interface SignInProvider {
  provider: 'Google' | 'Facebook' | 'Office365' | 'Clever'
  /** The school's name and secret at the provider. */
  clientKey: string
  clientSecret: string
  /** Where the provider takes a code for a token, and where it tells whose token that is. */
  tokenUrl: string
  profileUrl: string
  /** What it wants to be told beside the code. */
  tokenFields?: Record<string, string>
  buttonColorCode?: string
  cleverDistrictId?: string
  /** In the place of Google's own hosts, for the import from Google Classroom. */
  classroomOrigin?: string
  /** Who gets an account by signing in here for the first time; nobody unless named. */
  newAccounts?: readonly UserType[]
}

/** The school's own ADFS, which the operator's file can name among the providers. */
export interface AdfsProvider {
  provider: 'ADFS'
  /** On its button. */
  providerName?: string
  /** Its SAML metadata, as XML. */
  metadata: string
  buttonColorCode?: string
}

const PROVIDERS = z.array(z.looseObject({ provider: z.enum(['Google', 'Facebook', 'Office365', 'Clever', 'ADFS']) }))

const REQUIRED = ['provider', 'clientKey', 'clientSecret', 'tokenUrl', 'profileUrl'] as const

/** Reads the providers from a JSON file that only the operator can read. */
export function readSignInProviders(file: string): { signInProviders: SignInProvider[]; adfs?: AdfsProvider } {
  const providers = readSettingsFile(file, PROVIDERS) as unknown as (SignInProvider | AdfsProvider)[]
  const signInProviders = providers.filter((provider) => provider.provider !== 'ADFS')
  for (const provider of signInProviders) {
    const missing = REQUIRED.filter((field) => typeof provider[field] !== 'string')
    if (missing.length) throw new Error(`${file}: a sign-in provider has no ${missing.join(', ')}`)
  }
  const named = providers.find((provider) => provider.provider === 'ADFS')
  const adfs = named && { ...named, metadata: readNamedMetadata(file, named.metadata) }
  try {
    if (adfs) readMetadata(adfs.metadata)
  } catch (cause) {
    throw new Error(`${file}: the metadata of ADFS must name its sign-in address and a certificate`, { cause })
  }
  return { signInProviders, adfs }
}

/** Operators name a file beside the providers' one, or write the XML itself. */
function readNamedMetadata(file: string, metadata = ''): string {
  return metadata && !metadata.trim().startsWith('<') ? readText(resolve(dirname(file), metadata)) : metadata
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
