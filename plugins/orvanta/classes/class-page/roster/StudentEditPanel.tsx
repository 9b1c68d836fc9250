/*
 * Edits copies of a student's three names, so the record itself stays as it was until the server
 * has accepted the change. The primary action trims and checks the names, sends those that differ,
 * then announces a rebuilt record and closes. A failure keeps the panel open with a message and
 * the typed text.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { plain } from '#drive/plain.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import { CLASS_REFUSALS, LONGEST_NAME, type StudentRecord } from '#tenant-server/contract/classes.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { AS_TYPED } from '#ui-kit/elements/form/AS_TYPED.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { SectionService } from '../services/SectionService.ts'
import { ErrorBlock } from '../shell/blocks.tsx'

const FIELDS = ['firstName', 'lastName', 'userName'] as const

/** Changes a student's names. */
export class StudentEditPanel extends FormPanel {
  declare item: StudentRecord
  declare firstName: string
  declare lastName: string
  declare userName: string
  declare message?: string

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_UPDATED: 'item:updated' }
  }

  override init(options: object): void {
    super.init(options)
    // Text fields need a string, so a name the record lacks starts as an empty one.
    for (const field of FIELDS) this[field] = this.item[field] ?? ''
  }

  override isDirty(): boolean {
    return FIELDS.some((field) => this[field] !== this.item[field])
  }

  override _onPrimaryActionClick(): void {
    const { roster, refusals } = this.lang.class
    // The order follows FIELDS, and the two must be changed together. The defaults are for the
    // type checker, since the array has all three entries.
    const [firstName = '', lastName = '', userName = ''] = FIELDS.map((field) => this[field].trim())
    const student = plain(this.item)
    // Names of spaces alone are empty by now and are refused. A valid attempt clears the message
    // of an earlier one.
    this.message = firstName && lastName ? undefined : roster.nameRequired
    if (this.message) return
    const save = async () => {
      // Compares the trimmed names, so a space added at the end is no change. With 'Nia' kept and
      // 'Okoye' turned into 'Okoye-Lund', only lastName is filled and the first name goes out as
      // undefined.
      const changed = changedFields({ firstName, lastName, userName }, student)
      await SectionService.updateStudentName(student.id, changed.firstName, changed.lastName, changed.userName)
      // It would keep the former initials.
      InitialsAvatar.clearCache()
      // The profile holds names as well, and the avatar is drawn from it, so it has to change
      // along with the record. The new values come after the spread in order to win.
      const profile = { ...student.profile, id: student.id, firstName, lastName }
      const names = {
        firstName,
        lastName,
        displayName: `${firstName} ${lastName}`,
        userName: userName || student.userName,
      }
      // Runs only after the server has accepted the names; a rejected request leaves save before
      // this point, so the roster never shows a name that was refused.
      this.trigger(this.EVENTS.ITEM_UPDATED, { item: { ...student, ...names, profile } })
      this.close()
    }
    // A name that is already taken has a sentence of its own; the general edit error is handed
    // over for other failures.
    const explainFailure = (failure: unknown) =>
      this.set('message', explain(failure, roster.detail.editError, { [CLASS_REFUSALS.nameTaken]: refusals.nameTaken }))
    void this.submit(save, explainFailure)
  }

  override _tplContent(): ReactNode {
    const { roster, teacher } = this.lang.class
    const submitText = teacher.createEditClass.form.saveActionTxt
    // The length limit applies to the first and last name only. The user name gets none, but takes
    // the AS_TYPED props instead.
    return (
      <PanelFrame {...this.frame} title={roster.detail.editTitle} submitText={submitText}>
        {FIELDS.map((field) => (
          <TextField
            key={field}
            label={roster[field]}
            autoComplete="off"
            {...(field === 'userName' && AS_TYPED)}
            maxLength={field === 'userName' ? undefined : LONGEST_NAME}
            value={this[field]}
            onChange={(text) => this.set(field, text)}
          />
        ))}
        {this.message && <ErrorBlock>{this.message}</ErrorBlock>}
      </PanelFrame>
    )
  }
}
