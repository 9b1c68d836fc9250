/*
 * Lists the kinds of outside provider that the server knows, with what each can be used for. A
 * kind offers sign-in at a provider's addresses if it has `signIn`, and files if it has `drive`;
 * the two are independent, and Google has both. `findProviderKind` looks a kind up by the id that
 * a stored provider carries.
 */
import { PROVIDER_TYPE_IDS as IDS } from '../../../contract/setup.ts'
import type { CloudDrive } from '../drive/outside/DriveSources.ts'
import type { SignInProvider } from '../signInProviders/SignInProvider.ts'

export interface ProviderKind {
  id: string
  name: string
  shortName?: string
  /** Only those who administer the whole tenant set it up. */
  isOfTenant?: boolean
  /**
   * Kinds without this can still let people in by another path: LDAP through `askDirectory.ts` and
   * ADFS through `adfsSignIn.ts`.
   */
  signIn?: Pick<SignInProvider, 'provider' | 'tokenUrl' | 'profileUrl' | 'tokenFields'>
  /**
   * The type ties this to the names that the drive code uses, so a misspelt one doesn't compile.
   */
  drive?: CloudDrive['provider']
}

/** What this server can do with a provider, at the addresses that each of them documents. */
export const PROVIDER_TYPES: readonly ProviderKind[] = [
  {
    id: IDS.GOOGLE,
    name: 'Google',
    drive: 'GOOGLE_DRIVE',
    signIn: {
      provider: 'Google',
      tokenUrl: 'https://oauth2.googleapis.com/token',
      profileUrl: 'https://openidconnect.googleapis.com/v1/userinfo',
    },
  },
  {
    id: IDS.OFFICE365,
    name: 'Office 365',
    signIn: {
      provider: 'Office365',
      tokenUrl: 'https://login.microsoftonline.com/common/oauth2/token',
      tokenFields: { resource: 'https://graph.microsoft.com' },
      profileUrl: 'https://graph.microsoft.com/v1.0/me',
    },
  },
  {
    id: IDS.CLEVER,
    name: 'Clever',
    signIn: {
      provider: 'Clever',
      tokenUrl: 'https://clever.com/oauth/tokens',
      profileUrl: 'https://api.clever.com/userinfo',
    },
  },
  {
    id: IDS.FACEBOOK,
    name: 'Facebook',
    signIn: {
      provider: 'Facebook',
      tokenUrl: 'https://graph.facebook.com/oauth/access_token',
      profileUrl: 'https://graph.facebook.com/me?fields=id,email,first_name,last_name',
    },
  },
  { id: IDS.LDAP, name: 'LDAP' },
  { id: IDS.DROP_BOX, name: 'Dropbox', drive: 'DROP_BOX' },
  { id: IDS.SKY_DRIVE, name: 'OneDrive', drive: 'SKY_DRIVE' },
  { id: IDS.SKY_DRIVE_BUSINESS, name: 'OneDrive for Business', drive: 'SKY_DRIVE_BUSINESS' },
  { id: IDS.ADFS, name: 'ADFS', shortName: 'adfs', isOfTenant: true },
]

/**
 * An undefined or unknown id gives undefined, which callers have to handle.
 */
export const findProviderKind = (id: string | undefined) => PROVIDER_TYPES.find((kind) => kind.id === id)
