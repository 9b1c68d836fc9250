import { lang } from '#foundation/locale/lang.ts'
import type { SignInProvider } from '#foundation/users/AppConfig.ts'
import { OAUTH_EXCHANGE_TABLE, type ProviderName } from './OAUTH_EXCHANGE_TABLE.ts'

export interface ProviderButton extends SignInProvider {
  icon: string
  class: string
  label: string
  background?: string
}

/** The style class of each provider's button, by the provider's name in capitals. */
const STYLES: Record<string, string> = {
  ADFS: 'adfs',
  GOOGLE: 'google',
  FACEBOOK: 'facebook',
  OFFICE365: 'office365',
  CLEVER: 'clever',
}

const LOOKS: Partial<Record<ProviderName, () => { label: string; icon: string }>> = {
  Google: () => ({ label: lang.security.login.googleSignInLabel, icon: 'p-icon-google-plus-square' }),
  Facebook: () => ({ label: lang.security.login.facebookSignInLabel, icon: 'p-icon-facebook' }),
  Office365: () => ({ label: lang.security.login.officeSignInLabel, icon: 'p-icon-office-365' }),
  Clever: () => ({ label: lang.security.login.cleverSignInLabel, icon: 'p-icon-clever' }),
}

/** A tenant's provider as the button that signs in there. */
export function toProviderButton(record: SignInProvider): ProviderButton {
  const name = OAUTH_EXCHANGE_TABLE.PROVIDERIDS[record.authProviderId]
  const style = STYLES[name?.toUpperCase() ?? ''] ?? 'adfs'
  return {
    ...record,
    icon: 'p-icon-sign-in',
    label: record.providerName,
    ...(name && LOOKS[name]?.()),
    class: `button button-primary auth-button ${style}`,
    background: record.buttonColorCode,
  }
}

/** Whether a button is the one of the provider with that name. */
export function isButtonOf(button: ProviderButton, provider: string): boolean {
  const style = STYLES[provider.toUpperCase()]
  return style !== undefined && button.class.split(' ').includes(style)
}
