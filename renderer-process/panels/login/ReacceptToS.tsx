/*
 * Asks for consent to the changed terms, with links to the three policies beside the tick. All
 * state lies with the caller, which changes the tick, sends the consent and takes the dialog away.
 */
import { i18n } from '#common/shell/i18n.ts'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { PolicyLink } from './PolicyLink.tsx'

export interface ReacceptToSProps {
  cmsURL: string
  isChecked: boolean
  isSending: boolean
  onCheckedChange: () => unknown
  onAccept: () => unknown
  onCancel: () => unknown
}

/** Asks a user whose terms have changed to accept them again. */
export function ReacceptToS({ cmsURL, isChecked, isSending, onCheckedChange, onAccept, onCancel }: ReacceptToSProps) {
  const texts = i18n.components.panels.Login.reacceptToS
  // Accepting needs the tick and is blocked while the consent is being sent, so it can't go out
  // twice. Cancelling is blocked for that time too, or the dialog could close while the sign-in
  // goes on.
  return (
    <ConfirmationPanel
      title={texts.title}
      message={texts.message}
      buttonYesText={texts.login}
      buttonCancelText={texts.cancel}
      disableYes={!isChecked || isSending}
      disableNo={isSending}
      onYes={onAccept}
      onNo={onCancel}
      wrapperCls="mod-full-screen"
    >
      <div className="form-row">
        <label className="checkbox-column">
          <input type="checkbox" checked={isChecked} onChange={() => onCheckedChange()} />
          <span>
            {texts.label1} <PolicyLink page="terms-of-service" text={texts.labelLink1} cmsURL={cmsURL} /> {texts.label2}{' '}
            <PolicyLink page="privacy-policy" text={texts.labelLink2} cmsURL={cmsURL} /> {texts.label3}{' '}
            <PolicyLink page="cookie-policy" text={texts.labelLink3} cmsURL={cmsURL} />
            {texts.label4}
          </span>
        </label>
      </div>
    </ConfirmationPanel>
  )
}
