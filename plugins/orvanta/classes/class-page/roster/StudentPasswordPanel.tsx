/*
 * Takes a student's new password twice and sends it once both entries pass. Typed text goes
 * through `set` into the panel's state, `faultOf` judges that state, and both the rendering and
 * the primary action go by its verdict. A successful save shows a notice, triggers SAVE_SUCCESS
 * and closes the panel, in that order. A failed one is turned into text that appears below the
 * fields.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { showSuccess } from '#drive/notices.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { envelopeOf } from '#foundation/rest/post.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { SectionService } from '../services/SectionService.ts'
import { ErrorBlock } from '../shell/blocks.tsx'

type PasswordField = 'newPassword' | 'repeatNewPassword'

/** Gives a student a new password. */
export class StudentPasswordPanel extends FormPanel {
  /**
   * `declare` states types only and emits no fields; the values come from the options given to
   * `init` and from later changes.
   */
  declare item: StudentRecord
  declare newPassword: string
  declare repeatNewPassword: string
  /** The fields that the user has left. */
  declare tested: Partial<Record<PasswordField, boolean>>
  declare message?: string

  override get EVENTS() {
    return { ...super.EVENTS, SAVE_SUCCESS: 'save:success' }
  }

  /**
   * The caller's options are spread last, so they can replace any of these defaults.
   */
  override init(options: object): void {
    const { changeTitle, changeMsg, yesBtn, noBtn } = this.lang.class.roster.studentProfile
    super.init({
      newPassword: '',
      repeatNewPassword: '',
      tested: {},
      confirmationTitle: changeTitle,
      confirmationMsg: changeMsg,
      confirmationYesText: yesBtn,
      confirmationNoText: noBtn,
      ...options,
    })
  }

  /**
   * Nothing is trimmed here, so a single blank in either field already counts as input.
   */
  override isDirty(): boolean {
    return Boolean(this.newPassword || this.repeatNewPassword)
  }

  override _onPrimaryActionClick(): void {
    const { newPassword, repeatNewPassword } = this
    this.message = undefined
    this.wasSubmitted = true
    // Blank or differing entries end here without a request. `wasSubmitted` is set by now, so both
    // fields show their faults even if the user never left them.
    if (this.faultOf('newPassword') || this.faultOf('repeatNewPassword')) return
    const save = async () => {
      await SectionService.resetStudentPassword({ studentId: this.item.id, newPassword, repeatNewPassword })
      showSuccess(this.lang.class.roster.changePassword.success)
      this.trigger(this.EVENTS.SAVE_SUCCESS)
      this.close()
    }
    void this.submit(save, async (failure) => this.set('message', await describeFailure(failure)))
  }

  override _tplContent(): ReactNode {
    const { title, hint } = this.lang.class.roster.changePassword
    const { newPasswordLabel, confirmNewPasswordLabel } = this.lang.tws.changePassword
    const submitText = this.lang.class.teacher.createEditClass.form.saveActionTxt
    return (
      <PanelFrame {...this.frame} title={title} submitText={submitText}>
        <p className="ov-class-note">{stringFormat(hint, this.item.userName)}</p>
        {this.renderField('newPassword', newPasswordLabel)}
        {this.renderField('repeatNewPassword', confirmNewPasswordLabel)}
        {this.message && <ErrorBlock>{this.message}</ErrorBlock>}
      </PanelFrame>
    )
  }

  /**
   * A difference is reported at the repeated field only: with `abc` and `abd`, the first gives
   * undefined and the second `mismatch`. Trimming serves the test for blanks alone, so `abc` and
   * `abc` with a blank behind it differ.
   */
  private faultOf(field: PasswordField): string | undefined {
    const { required, mismatch } = this.lang.class.roster.changePassword.errors
    if (!this[field].trim()) return required
    return field === 'newPassword' || this.newPassword === this.repeatNewPassword ? undefined : mismatch
  }

  private renderField(field: PasswordField, label: string): ReactNode {
    return (
      <TextField
        label={label}
        type="password"
        autoComplete="new-password"
        value={this[field]}
        error={this.wasSubmitted || this.tested[field] ? this.faultOf(field) : undefined}
        onChange={(text) => this.set(field, text)}
        onBlur={() => this.set(`tested.${field}`, true)}
      />
    )
  }
}

/**
 * Keys that belong to single fields win over the general ones. The field part may be one object or
 * a list of them, with a key or a list of keys per field: `[{ newPassword: ['a', 'b'] }]` gives
 * `['a', 'b']`. The texts are imported only when a save has failed.
 */
async function describeFailure(failure: unknown): Promise<string> {
  const { SecurityErrorTexts } = await import('#accounts/passwords/SecurityErrorTexts.ts')
  const { fieldLevelErrorMsgKeys = [], errorMsgKeys = [] } = envelopeOf(failure) ?? {}
  const ofFields = [fieldLevelErrorMsgKeys].flat().flatMap((fields) => Object.values(fields).flat())
  return SecurityErrorTexts.getErrorTexts(ofFields.length > 0 ? ofFields : errorMsgKeys)
}
