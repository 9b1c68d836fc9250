/*
 * A form panel that gives a delivered assessment another name. The name is copied into an editable
 * field, and saving is allowed while it differs from the old one and is not blank. Submitting
 * renames on the server first, then triggers ITEM_UPDATED with the renamed item and closes the
 * panel.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { plain } from '#drive/plain.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { DeliveredAssessmentService } from '../../services/DeliveredAssessmentService.ts'

export class RenameDeliveredAssessmentPanel extends FormPanel {
  declare item: { id: string; assessmentName: string }
  declare name: string

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_UPDATED: 'item:updated' }
  }

  override init(options: object): void {
    super.init(options)
    // Reads this.item, so super.init has to come first and the item must be set by then.
    this.name = this.item.assessmentName
  }

  get _isValidToSave(): boolean {
    return this.isDirty() && this.name.trim() !== ''
  }

  override isDirty(): boolean {
    return this.name !== this.item.assessmentName
  }

  override _onPrimaryActionClick(): void {
    // A new object carries the trimmed name, so this.item keeps the old one: " Quiz 2 " is sent as
    // "Quiz 2".
    const item = { ...plain(this.item), assessmentName: this.name.trim() }
    void this.submit(async () => {
      // A rejected rename leaves the callback here, so listeners hear of no change and close is
      // not reached.
      await DeliveredAssessmentService.renameAssessmentTracker(item.id, item.assessmentName)
      this.trigger(this.EVENTS.ITEM_UPDATED, { item })
      this.close()
    }, this.lang.class.deliveredAssessment.renameError)
  }

  override _tplContent(): ReactNode {
    const { rename, nameLabel, errors } = this.lang.class.deliveredAssessment
    return (
      <PanelFrame
        {...this.frame}
        title={rename}
        submitText={this.lang.class.teacher.createEditClass.form.saveActionTxt}
        canSubmit={this._isValidToSave}
      >
        <TextField
          name="name"
          label={nameLabel}
          maxLength={255}
          value={this.name}
          error={this.name.trim() ? undefined : errors.nameRequired}
          onChange={(name) => this.set('name', name)}
        />
      </PanelFrame>
    )
  }
}
