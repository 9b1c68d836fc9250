/*
 * Draws a round button for each provider of the school that has an entry in `OAUTH_PROVIDERS`, and
 * hands the clicked one back to the caller.
 */
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from '../../components/ShellButton.tsx'
import { OAUTH_PROVIDERS } from '../../constants/OAUTH_PROVIDERS.ts'
import type { SecurityDetail } from '../../services/tenantService.ts'

export interface ProviderButtonsProps {
  providers: SecurityDetail[]
  isDisabled: boolean
  onDidClick: (provider: SecurityDetail) => unknown
}

/** The outside providers at which the school's teachers can sign in, by name. */
export function ProviderButtons({ providers, isDisabled, onDidClick }: ProviderButtonsProps) {
  // `filter` makes a new array, so sorting it leaves the caller's list in its order. It also
  // guarantees the entry from which the icon is read below.
  const known = providers
    .filter(({ authProviderId }) => OAUTH_PROVIDERS[authProviderId])
    .sort((one, other) => (one.providerName ?? '').localeCompare(other.providerName ?? ''))
  // Without a known provider the heading goes too.
  if (!known.length) return null
  return (
    <div className="login-providers">
      <h2>{i18n.components.panels.Login.form.oauthHeader}</h2>
      {known.map((provider) => (
        <ShellButton
          key={provider.authProviderId}
          style="round"
          icon={OAUTH_PROVIDERS[provider.authProviderId]!.ICON}
          tooltip={provider.providerName}
          disabled={isDisabled}
          action={() => onDidClick(provider)}
        />
      ))}
    </div>
  )
}
