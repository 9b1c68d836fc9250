import type { ReactNode } from 'react'
import { DriveItemForm } from '#drive/details/DriveItemForm.tsx'
import type { FormValues } from '#drive/details/formValues.ts'

/** The drive's form of an item's properties as a builder's panel, which the builder saves. */
export class BuilderPropertyForm extends DriveItemForm {
  /** The form is of a member that is stored only once it has been saved. */
  declare _isCreatingEmptyItem?: boolean
  declare _isFixedTitle?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, FORM_CHANGED: 'form:changed', SUBMIT: 'form:submit' }
  }

  override afterRender(): void {
    super.afterRender()
    if (this.isDirty()) this.trigger(this.EVENTS.FORM_CHANGED)
  }

  protected override get asksWhenLeft(): boolean {
    return false
  }

  protected override get staysOpen(): boolean {
    return true
  }

  /** What is stored is saved by the header's button. */
  override get hasSubmitButton(): boolean {
    return this.isNew
  }

  override _onFormChanged(changes: Partial<FormValues>): void {
    super._onFormChanged(changes)
    this.trigger(this.EVENTS.FORM_CHANGED)
  }

  override async _onPrimaryActionClick(): Promise<void> {
    this.trigger(this.EVENTS.SUBMIT)
  }

  resetForm(): void {
    this.values = this.origin
    this.errors = {}
    this.trigger(this.EVENTS.FORM_CHANGED)
  }

  override _tplContent(): ReactNode {
    return <div className="ov-builder-sheet mod-form">{super._tplContent()}</div>
  }
}
