import type { ReactNode } from 'react'
import { DriveItemForm } from '#drive/details/DriveItemForm.tsx'
import type { FieldName, FormValues } from '#drive/details/formValues.ts'
import { plain } from '#drive/plain.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { isSameProperty } from '#foundation/utils/isSameProperty.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'

interface Draft {
  changes: Partial<FormValues>
  /** What was stored in their place. */
  origin: Partial<FormValues>
  /** When what was changed had been saved. */
  lastUpdatedOn?: number
}

const drafts = new TabDrafts<Draft>('properties')

/** The drive's form of an item's properties as a builder's panel, which the builder saves. */
export class BuilderPropertyForm extends DriveItemForm {
  /** The form is of a member that is stored only once it has been saved. */
  declare _isCreatingEmptyItem?: boolean
  declare _isFixedTitle?: boolean
  declare private endDraft?: () => void

  override get EVENTS() {
    return { ...super.EVENTS, FORM_CHANGED: 'form:changed', SUBMIT: 'form:submit' }
  }

  override init(options: object): void {
    super.init(options)
    const draft = this.isNew ? undefined : drafts.get(this.draftKey)
    if (!draft) return
    // The page was thrown away before this was saved. If somebody else has saved since, saving asks as ever.
    this.item = { ...plain(this.item), lastUpdatedOn: draft.lastUpdatedOn }
    // Only a notebook's page has that question. Elsewhere, what has been saved since is newer than the draft.
    const isCurrent = (field: FieldName) =>
      this.item.objectType === 'NOTE' || isSameProperty(field, draft.origin[field], this.origin[field])
    const fields = this.fields.filter((field) => field in draft.changes && isCurrent(field))
    this.values = { ...this.values, ...Object.fromEntries(fields.map((field) => [field, draft.changes[field]])) }
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(() => this.endDraft?.())
    this.keepDraft()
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
    this.keepDraft()
    this.trigger(this.EVENTS.FORM_CHANGED)
  }

  override async _onPrimaryActionClick(): Promise<void> {
    this.trigger(this.EVENTS.SUBMIT)
  }

  resetForm(): void {
    this.values = this.origin
    this.errors = {}
    this.keepDraft()
    this.trigger(this.EVENTS.FORM_CHANGED)
  }

  /** For a stored item, until nothing in its form is unsaved. */
  keepDraft(): void {
    if (this.isNew) return
    if (this.isDirty()) {
      const pick = (values: FormValues): Partial<FormValues> =>
        Object.fromEntries(this.touchedFields.map((field) => [field, plain(values)[field]]))
      this.endDraft ??= drafts.hold(this.draftKey)
      const { lastUpdatedOn } = this.item
      drafts.set(this.draftKey, { changes: pick(this.values), origin: pick(this.origin), lastUpdatedOn })
    } else drafts.delete(this.draftKey)
  }

  private get draftKey(): string {
    return `${UserStore.userId()} ${this.item.id}`
  }

  override _tplContent(): ReactNode {
    return <div className="ov-builder-sheet mod-form">{super._tplContent()}</div>
  }
}
