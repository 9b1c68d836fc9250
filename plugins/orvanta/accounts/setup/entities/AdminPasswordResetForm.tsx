/*
 * Lets an administrator type a new password twice for the account in userId and sends it to the
 * school. The same validator runs before the request and again after a failed one, then with the
 * keys of the failure. Faults that it knows appear at the fields, others as a notice. The form
 * closes only after success.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { showDone } from '../notices.ts'
import { EntityAdminService } from './EntityAdminService.ts'

interface Faults {
  newPassword?: string
  confirmPassword?: string
}

/** Gives somebody else a new password. */
export class AdminPasswordResetForm extends FormPanel {
  declare userId: string
  declare newPassword: string
  declare confirmPassword: string
  declare faults?: Faults

  override init(options: object): void {
    // The options come last, so they win over the empty defaults; userId arrives among them.
    super.init({ newPassword: '', confirmPassword: '', ...options })
  }

  override isDirty(): boolean {
    return Boolean(this.newPassword || this.confirmPassword)
  }

  /** Shows what is wrong by the rules and by the school's keys. True when nothing is. */
  passwordFormValidator(keys: string[] = []): boolean {
    const texts = this.lang.security.permissions.validation
    const { newPassword, confirmPassword } = this
    const isInvalid = keys.includes("Password doesn't meet rules") || keys.includes('error.password.rules.not.met')
    const faults: Faults = {}
    // One fault at a time: with an empty password the mismatch isn't mentioned.
    if (!newPassword) faults.newPassword = texts.emptyPassword
    else if (confirmPassword !== newPassword) faults.confirmPassword = texts.passwordMatch
    // What the school says replaces the form's own finding for the field, and a reused password
    // wins over broken rules when both keys come.
    if (isInvalid) faults.newPassword = texts.invalidPassword
    if (keys.includes('error.change.password.password.reused')) faults.newPassword = texts.usedPassword
    // Replaced as a whole, so messages of an earlier attempt vanish once they no longer apply.
    this.faults = faults
    return Object.keys(faults).length === 0
  }

  _onConfirmPasswordClick(): void {
    if (!this.passwordFormValidator()) return
    const { permissions, details } = this.lang.config
    const save = async () => {
      await EntityAdminService.changePassword(this.userId, this.newPassword, this.confirmPassword)
      showDone(permissions.labels.passwordSet)
      this.close()
    }
    void this.submit(save, (failure) => {
      // True means that no key was recognised, so the notice has to tell. With
      // 'error.change.password.password.reused' the validator sets a fault and returns false, and
      // the notice is left out.
      if (this.passwordFormValidator(errorKeysOf(failure))) showRefusal(failure, details.errors.createItemFailed)
    })
  }

  _onCancelPasswordClick(): void {
    this.close()
  }

  override _tplContent(): ReactNode {
    const { labels } = this.lang.config.permissions
    // One member name picks the label, the value and the fault, so the three can't get mixed up
    // between the two fields.
    const field = (member: keyof Faults, name: string, hint?: string) => (
      <TextField
        label={labels[member]}
        name={name}
        type="password"
        autoComplete="new-password"
        value={this[member]}
        hint={hint}
        error={this.faults?.[member]}
        onChange={(text) => this.set(member, text)}
      />
    )
    return (
      <PanelFrame
        {...this.frame}
        title={labels.resetPassword}
        submitText={this.lang.config.actions.save}
        onSubmit={this.proxy(this._onConfirmPasswordClick)}
        onCancel={this.proxy(this._onCancelPasswordClick)}
      >
        {field('newPassword', 'passwordReset', labels.passwordHint)}
        {field('confirmPassword', 'confirmPasswordReset')}
      </PanelFrame>
    )
  }
}
