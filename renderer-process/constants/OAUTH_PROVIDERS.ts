import { OAUTH_EXCHANGE_TABLE } from '#accounts/sign-in/OAUTH_EXCHANGE_TABLE.ts'

const { Google, Facebook, Office365, Clever, ADFS } = OAUTH_EXCHANGE_TABLE.EXCHANGEDATA

/** Outside sign-in providers by the ids under which a tenant lists them. */
export const OAUTH_PROVIDER_IDS = {
  GOOGLE: Google.id,
  FACEBOOK: Facebook.id,
  OFFICE_365: Office365.id,
  CLEVER: Clever.id,
  ADFS: ADFS.id,
}

export interface OAuthProvider {
  /** In the path of the callback. */
  NAME: string
  /** Whether the callback address that the provider knows ends in "/". */
  ENDING_SLASH: boolean
  /** Icon class of the provider's button. */
  ICON: string
}

export const OAUTH_PROVIDERS: Readonly<Record<string, OAuthProvider>> = {
  [OAUTH_PROVIDER_IDS.GOOGLE]: { NAME: 'google', ENDING_SLASH: false, ICON: 'p-icon-google-plus-square' },
  [OAUTH_PROVIDER_IDS.FACEBOOK]: { NAME: 'facebook', ENDING_SLASH: true, ICON: 'p-icon-facebook' },
  [OAUTH_PROVIDER_IDS.OFFICE_365]: { NAME: 'office365', ENDING_SLASH: false, ICON: 'p-icon-office-365' },
  [OAUTH_PROVIDER_IDS.CLEVER]: { NAME: 'clever', ENDING_SLASH: false, ICON: 'p-icon-clever' },
  [OAUTH_PROVIDER_IDS.ADFS]: { NAME: 'adfs', ENDING_SLASH: false, ICON: 'p-icon-sign-in' },
}

/** Where a provider sends people back to; it accepts no other address than the one it knows. */
export function callbackAddress(tenant: string, { ENDING_SLASH }: OAuthProvider): string {
  return tenant.replace(/\/$/, '') + (ENDING_SLASH ? '/' : '')
}
