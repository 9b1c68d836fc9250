import type { ReactNode } from 'react'
import { DriveItemForm } from '#drive/details/DriveItemForm.tsx'
import { type FieldName, type FormValues, toFormValues } from '#drive/details/formValues.ts'
import type { RawResource } from '#drive/services/DriveResource.ts'

/** The drive's form of an item's properties as a builder's panel, which the builder saves. */
export class BuilderPropertyForm extends DriveItemForm {
  /** The form is of a member that is stored only once it has been saved. */
  declare _isCreatingEmptyItem?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, SUBMIT: 'form:submit' }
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

  override async _onPrimaryActionClick(): Promise<void> {
    this.trigger(this.EVENTS.SUBMIT)
  }

  /** Takes over what was stored of the values that were sent: colleagues may have written in the same texts. */
  settle(item: RawResource, sent: FormValues): void {
    const { description, notes } = toFormValues(item)
    const stored = { ...sent, description, notes }
    const isSent = (field: FieldName) => this.values[field] === sent[field]
    const typed = Object.fromEntries(
      this.fields.filter((field) => !isSent(field)).map((field) => [field, this.values[field]]),
    )
    Object.assign(this, { item, origin: stored, values: { ...stored, ...typed } })
  }

  resetForm(): void {
    this.values = this.origin
    this.errors = {}
  }

  override _tplContent(): ReactNode {
    return <div className="ov-builder-sheet mod-form">{super._tplContent()}</div>
  }
}
