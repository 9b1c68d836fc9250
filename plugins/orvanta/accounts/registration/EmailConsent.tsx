import { lang } from '#foundation/locale/lang.ts'
import { EMAIL_TIPS } from '#tenant-server/contract/registration.ts'
import { SignUpInput, type SignUpInputProps } from '../passwords/SignUpInput.tsx'

/** The box with which a new teacher asks for mails with tips. */
export function EmailConsent(field: SignUpInputProps) {
  return (
    <SignUpInput
      {...field}
      compose={(input) => (
        <div className="form-row">
          {/* biome-ignore lint/a11y/noLabelWithoutControl: the input is handed in */}
          <label className="checkbox-column ov-check">
            {input}
            <i />
            <span>{lang.registration.EmailConsent.label}</span>
          </label>
        </div>
      )}
    />
  )
}

EmailConsent.encodeConsent = (isTicked: boolean) =>
  isTicked ? { optIn: true, optInType: { id: EMAIL_TIPS.id } } : null
