/*
 * Shows the terms with two checkboxes and registers a user who has come through an OAuth provider.
 * The provider's data comes in as a prop and goes out through authService, with the state of the
 * e-mail box laid over it. A success hands the answer to the parent; a failure opens a modal above
 * the panel, after which the teacher can try again. The links to the policies share one address,
 * which tenantService looks up on mount.
 */
import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { ShellModal } from '../../components/overlays/ShellModal.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { authService, type OAuthRegistration } from '../../services/authService.ts'
import { tenantService } from '../../services/tenantService.ts'
import { PolicyLink } from './PolicyLink.tsx'

export interface ToSPanelProps {
  /** What the provider has told of the new user. */
  data?: OAuthRegistration
  onToSCancel?: () => unknown
  /** Gets the school's answer. */
  onOAuthRegistrationComplete?: (answer: unknown) => unknown
}

/** Has a teacher who comes from a provider for the first time accept the terms, and makes the account. */
export function ToSPanel({ data = {}, onToSCancel, onOAuthRegistrationComplete }: ToSPanelProps) {
  const [emailOptIn, setEmailOptIn] = useState(true)
  // Starts unticked, unlike the e-mail box, and keeps the register button disabled until the
  // teacher ticks it.
  const [isAccepted, setIsAccepted] = useState(false)
  const [isSending, setIsSending] = useState(false)
  const [showError, setShowError] = useState(false)
  // Empty until the look-up ends; the policy links are rendered with the empty address meanwhile.
  const [cmsURL, setCmsURL] = useState('')
  const texts = i18n.components.panels.Login.tos
  // One text for every failure here; the cause itself goes only to the log.
  const { header, text } = i18n.errors.login.oauthErrors.default

  // The void makes the effect return undefined, as React would take a returned promise for a
  // clean-up function.
  useEffect(() => void tenantService.getDotCmsUrl(tenantService.tenant).then(setCmsURL), [])

  const register = async () => {
    setIsSending(true)
    try {
      // What the teacher sees and ticks counts, whatever the provider tells.
      const answer = await authService.registerOAuthUser({ ...data, emailOptIn })
      onOAuthRegistrationComplete?.(answer)
    } catch (error) {
      logService.error('ToSPanel -> register', error)
      // Only a failure frees the buttons. After a success they stay disabled, so that a second
      // click can't register again while the parent moves on.
      setIsSending(false)
      setShowError(true)
    }
  }

  return (
    <>
      <Panel title={texts.title} panelSize={ToSPanel.panelSize} wrapperCls="register">
        <PanelSection wrapperCls="mod-alt" title={texts.header}>
          <form
            className="login-form"
            onSubmit={(event) => {
              // Without this the browser would submit the form itself and load the page anew.
              event.preventDefault()
              void register()
            }}
          >
            <label className="checkbox-column">
              <input type="checkbox" checked={emailOptIn} onChange={() => setEmailOptIn(!emailOptIn)} />
              {texts.tipsAndTricksEmailMsg}
            </label>
            <label className="checkbox-column">
              <input type="checkbox" checked={isAccepted} onChange={() => setIsAccepted(!isAccepted)} />
              <span>
                {texts.tosLabelPrefix} <PolicyLink page="terms-of-service" text={texts.tosLabelTC} cmsURL={cmsURL} />
                {texts.tosLabelComma} <PolicyLink page="privacy-policy" text={texts.tosLabelPP} cmsURL={cmsURL} />{' '}
                {texts.tosLabelAnd} <PolicyLink page="cookie-policy" text={texts.tosLabelCP} cmsURL={cmsURL} />
              </span>
            </label>
            <ShellButton
              type={1}
              htmlType="submit"
              style="full"
              text={texts.register}
              isLoading={isSending}
              disabled={isSending || !isAccepted}
            />
            <ShellButton style="full" text={texts.cancel} disabled={isSending} action={onToSCancel} />
          </form>
        </PanelSection>
      </Panel>
      {showError && (
        <ShellModal hasOverlay headerText={header} onCancel={() => setShowError(false)}>
          <p>{text}</p>
        </ShellModal>
      )}
    </>
  )
}
// Attached to the function, so the size can be read without rendering the panel.
ToSPanel.panelSize = 'large' as const
