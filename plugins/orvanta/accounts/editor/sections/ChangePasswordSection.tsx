/*
 * Asks for the current password and twice for the new one, or confirms that the change was made.
 * The entries live in the store's editPasswordData, apart from the profile, so each field brings
 * its own onChange in place of the section's.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { AccountTextField } from '../fields/textFields.tsx'
import type { Validation } from '../fields/validation.ts'
import type { SectionProps } from './section.ts'

export const ChangePasswordSection = observer(function ChangePasswordSection({ store }: SectionProps) {
  const texts = lang.user.userProfile.changePassword
  const { newPasswordLabel, confirmNewPasswordLabel } = lang.tws.changePassword
  const { invalidPassword, passwordMatch } = lang.security.permissions.validation
  const { passwordJustUpdated, ...entries } = store.editPasswordData
  // With the fields gone, the form has no states left and reports the section as valid and
  // unchanged.
  if (passwordJustUpdated) {
    return (
      <div className="ov-section-form__line">
        <p className="help-block success">{texts.changed}</p>
        <Button buttonType={3} text={texts.again} action={store.handleCancelClick} />
      </div>
    )
  }
  // Builds the common props of a password field. It gives no originalValue, so any typed text
  // counts as a change.
  const entry = (type: keyof typeof entries, validation?: Validation) => ({
    name: type,
    type: 'password',
    autoComplete: type === 'currentPassword' ? 'current-password' : 'new-password',
    value: entries[type],
    validation: { required: true, ...validation },
    onChange: (value: string) => store.handleInputChange({ name: 'password', type, value }),
  })
  const { newPassword, repeatNewPassword } = entries
  // The required rule is checked before isValidOverride, so two empty entries match but are still
  // reported as missing. With 'abc' and 'ab' the second field shows passwordMatch.
  return (
    <>
      <AccountTextField {...entry('currentPassword')} label={texts.currentPasswordLabel} />
      <AccountTextField
        {...entry('newPassword', { isValidOverride: isGoodPassword(newPassword), validationMsg: invalidPassword })}
        label={newPasswordLabel}
        hint={texts.hint}
      />
      <AccountTextField
        {...entry('repeatNewPassword', {
          isValidOverride: repeatNewPassword === newPassword,
          validationMsg: passwordMatch,
        })}
        label={confirmNewPasswordLabel}
      />
    </>
  )
})
