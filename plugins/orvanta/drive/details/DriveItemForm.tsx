/*
 * Shows the properties of one drive item and stores what was changed, or creates the item if it
 * isn't stored yet. `init` turns the item into `values` and keeps the same starting point as
 * `origin`; the difference between the two is what a draft holds and what an update sends. The
 * primary button validates, waits for a cover that is still being uploaded, and then goes through
 * `_createItem` or `_updateItem`. Once that has succeeded, `origin` catches up with `values`, the
 * owner hears of a stored item by an event, and the form closes.
 */
import type { ReactNode } from 'react'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { isSameProperty } from '#foundation/utils/isSameProperty.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { FormPanel } from '../FormPanel.ts'
import { labelOfType } from '../list/itemLabels.ts'
import { explainNoFolder, showSuccess } from '../notices.ts'
import { PanelFrame } from '../PanelFrame.tsx'
import { plain } from '../plain.ts'
import type { DriveEntry, RawResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { toWebAddress, withScheme } from '../services/toWebAddress.ts'
import { type FieldName, type FormValues, fieldsOf, textsOf, toFormValues, toSentValue } from './formValues.ts'
import { PropertyField } from './propertyFields.tsx'

/** The id of an item that isn't stored yet. */
export const NEW_ITEM_ID = '_tmp'

interface Draft {
  changes: Partial<FormValues>
  /** What was stored in their place. */
  origin: Partial<FormValues>
  /** When what was changed had been saved. */
  lastUpdatedOn?: number
}

/**
 * The answer to a creation. It may bring a whole `driveEntry` or just an id and a type;
 * `_onCreateItemSuccess` copes with both.
 */
interface Created {
  id?: string
  objectType?: string
  driveEntry?: DriveEntry
}

/** The properties of one item, stored or new. A new one is a link, unless its owner gives `_createItem`. */
export class DriveItemForm extends FormPanel {
  /** A new item names its folder as `parentCategoryObjectId`. */
  declare item: RawResource
  declare hideTitle?: boolean
  declare showNewHint?: boolean
  /**
   * Without it a field is first checked on saving, since `_onFormChanged` rechecks only fields
   * that already show an error.
   */
  declare validateFormOnBlur?: boolean
  /** Fields of the item that the value reports although the form has no input for them. */
  declare changedFields?: string[]
  declare _hideCancelButton?: boolean
  declare _fixedTitle?: string
  declare values: FormValues
  declare origin: FormValues
  declare errors: Partial<Record<FieldName, string>>
  /** A cover that is being uploaded, with whether it has come. */
  declare private comingCover?: Promise<boolean>

  override get EVENTS() {
    return {
      ...super.EVENTS,
      ITEM_CREATED: 'item:created',
      ITEM_UPDATED: 'item:updated',
      BULK_EDIT_PROPERTIES: 'items:updated',
      CREATE_CANCEL: 'create:cancel',
    }
  }

  override init(options: object): void {
    super.init(options)
    this.values = toFormValues(plain(this.item))
    // Both names may share one object, because changes replace `values` and don't write into it.
    this.origin = this.values
    this.errors = {}
  }

  get isNew(): boolean {
    return !this.item.id || this.item.id === NEW_ITEM_ID
  }

  /**
   * The name is left out when the owner hides it or the item is a system folder. `validate` and
   * `getFormValue` use this list by default, so a hidden name is neither required nor sent.
   */
  get fields(): FieldName[] {
    const hasName = !this.hideTitle && !this.item.systemFolder
    const offersSubscriptions = AppConfig.allowSubscriptionPublish() && UserContext.isPublisher()
    return fieldsOf(this.item, AppConfig.hasStandards(), offersSubscriptions).filter(
      (field) => field !== 'name' || hasName,
    )
  }

  /** The fields that the user has changed. Only these are stored. */
  get touchedFields(): FieldName[] {
    return this.fields.filter((field) => !isSameProperty(field, this.values[field], this.origin[field]))
  }

  get title(): string {
    const { titleLbl, newLinkLbl } = this.lang.drive.details.form
    return this._fixedTitle ?? (this.isNew && this.item.objectType === 'URL' ? newLinkLbl : titleLbl)
  }

  get hint(): string {
    const isShown = this.isNew && this.showNewHint && this.item.objectType !== 'URL'
    return isShown ? stringFormat(this.lang.drive.details.form.newHint, labelOfType(this.item.objectType)) : ''
  }

  get hasSubmitButton(): boolean {
    return true
  }

  protected get staysOpen(): boolean {
    return false
  }

  /**
   * A cover on its way counts as a change, although `values` doesn't hold it yet.
   */
  override isDirty(): boolean {
    return this.touchedFields.length > 0 || Boolean(this.comingCover)
  }

  /**
   * A new item has no id of its own to go by, so its type and folder identify the draft: a link
   * begun in folder `f1` gives `new URL in f1`. Two new items of one type in one folder share a
   * subject.
   */
  protected override get draftSubject(): string | undefined {
    const { id, objectType, parentCategoryObjectId: folderId = '' } = this.item
    return this.isNew ? `new ${objectType} in ${folderId}` : id
  }

  protected override get draft(): Draft {
    // Both halves of the draft are picked by the same `touchedFields`, so every change has the
    // value it replaced beside it.
    const pick = (values: FormValues): Partial<FormValues> =>
      Object.fromEntries(this.touchedFields.map((field) => [field, plain(values)[field]]))
    const { lastUpdatedOn } = this.item
    return { changes: pick(this.values), origin: pick(this.origin), lastUpdatedOn }
  }

  protected override takeDraft({ changes, origin, lastUpdatedOn }: Draft): void {
    // If somebody else has saved a notebook's page since, saving asks as ever. Elsewhere, what they have saved is newer.
    const isNote = this.item.objectType === 'NOTE'
    if (isNote) this.item = { ...plain(this.item), lastUpdatedOn }
    // Say the draft changed the name from A to B. If A is still stored, B is restored; if the name
    // has become C meanwhile, B is dropped and C stays.
    const isCurrent = (field: FieldName) => isNote || isSameProperty(field, origin[field], this.origin[field])
    const fields = this.fields.filter((field) => field in changes && isCurrent(field))
    this.values = { ...this.values, ...Object.fromEntries(fields.map((field) => [field, changes[field]])) }
  }

  getFormValue(fields = this.fields): Record<string, unknown> {
    const item = plain(this.item)
    // A field is taken from the item itself, or else from its `driveEntry`. The form's own values
    // are spread last and win where both have the field.
    const reported = (this.changedFields ?? []).map((field) => [field, item[field] ?? item.driveEntry?.[field]])
    return { ...Object.fromEntries(reported), ...toSentValue(this.values, fields) }
  }

  /** Shows what is wrong in these fields, and tells whether they are right. */
  validate(fields = this.fields): boolean {
    const { titleRequired, urlRequired } = this.lang.drive.details.errors
    const { invalidLink } = this.lang.core.embeddable.entryPrompt
    const { name, url } = this.values
    // An empty address and one that can't be read get different messages. Fields other than these
    // two have no entry and therefore always pass.
    const faults: typeof this.errors = {
      name: name.trim() ? undefined : titleRequired,
      url: toWebAddress(url) ? undefined : url.trim() ? stringFormat(urlRequired, withScheme(url)) : invalidLink,
    }
    // Fields that are right are written as undefined, which clears an earlier error. Errors of
    // fields that weren't asked about stay.
    this.errors = { ...this.errors, ...Object.fromEntries(fields.map((field) => [field, faults[field]])) }
    return fields.every((field) => !faults[field])
  }

  _onFormChanged(changes: Partial<FormValues>): void {
    this.values = { ...this.values, ...changes }
    // An error disappears as soon as the text is right, but typing doesn't bring up a new one in a
    // field that had none.
    this.validate((Object.keys(changes) as FieldName[]).filter((field) => this.errors[field]))
  }

  _onCoverChosen(coming: Promise<boolean>): void {
    // `finally` passes the outcome on, so `submit` still learns from this promise whether the
    // cover has come.
    this.comingCover = coming.finally(() => (this.comingCover = undefined))
  }

  override async _onPrimaryActionClick(): Promise<void> {
    // Puts the cursor into the first faulty field, the name before the address, and sends nothing.
    if (!this.validate())
      return this.element?.querySelector<HTMLElement>(`[name=${this.errors.name ? 'name' : 'url'}]`)?.focus()
    await this.submit(
      async () => {
        // The values are read in here, after `submit` has waited, so that a cover that came
        // meanwhile is included. A new item sends all its fields, a stored one just those that
        // were touched.
        if (this.isNew)
          this._onCreateItemSuccess(
            await this._createItem(this.getFormValue(), this.item.parentCategoryObjectId as string),
          )
        else await this._updateItem(this.getFormValue(this.touchedFields))
      },
      (failure) => {
        showError(explainNoFolder(failure, this.values.name, this.lang.drive.details.editPropsFail))
      },
    )
  }

  /** A photo may take longer than the way to the button. Where it fails its field says so, and the next press goes on. */
  protected override submit(...[send, onFailure]: Parameters<FormPanel['submit']>): Promise<void> {
    return super.submit(async () => {
      // Without a cover on its way this awaits undefined, which isn't `false`, so the form is
      // sent. Only a failed upload holds it back.
      if ((await this.comingCover) !== false) await send()
    }, onFailure)
  }

  _createItem(value: object, parentId?: string): Promise<Created> {
    return ResourceProviderService.addLink(value, parentId)
  }

  async _updateItem(value: object): Promise<void> {
    const item = plain(this.item)
    // If nothing was touched, there is no request, event or notice; the form just closes.
    if (Object.keys(value).length > 0) {
      const changes = { ...value, old: textsOf(item), idList: [item.id ?? ''] }
      const store = () => ResourceProviderService.updateMetaData(changes)
      const { data: [saved] = [] } = await outliveDeletion(item.id, store)
      // The answer's id is taken out so that it can't replace the id in the item's `driveEntry`
      // when the rest is merged into it below.
      const { id: _, ...stored } = { ...saved }
      const row = ResourceProviderService.sanitizeResource(
        { ...saved, thumbnailResourceId: saved?.thumbnailResourceId },
        undefined,
        item.sourceType,
      )
      this.trigger(this.EVENTS.ITEM_UPDATED, {
        item: { ...item, ...row, driveEntry: item.driveEntry && { ...item.driveEntry, ...stored } },
      })
      showSuccess(this.lang.drive.details.editPropsSuccess)
    }
    // Leaves `touchedFields` empty, so the form no longer counts as changed when it closes.
    this.origin = this.values
    this.close()
  }

  _onCreateItemSuccess({ id, driveEntry, ...answer }: Created): void {
    const tmpItem = plain(this.item)
    const objectType = driveEntry?.objectType ?? answer.objectType
    // Later spreads win: what the server stored overrides what was typed, and that overrides the
    // provisional item. The id comes last, so `NEW_ITEM_ID` doesn't survive.
    const raw = {
      ...tmpItem,
      ...this.getFormValue(),
      ...driveEntry,
      id,
      objectId: driveEntry?.objectId,
      objectType,
      owner: true,
    }
    const item = {
      ...ResourceProviderService.sanitizeResource(raw, undefined, tmpItem.sourceType || SOURCE_TYPES.USER_DRIVE),
      lastUpdatedOn: driveEntry?.lastModifiedOn ?? schoolNow(),
      driveEntry: objectType === 'URL' ? undefined : (driveEntry ?? {}),
    }
    this.origin = this.values
    this.trigger(this.EVENTS.ITEM_CREATED, { tmpItem, item })
    // Goes past this class's own `close`: `item` still has no real id, so `isNew` is still true
    // and `CREATE_CANCEL` would follow the creation.
    super.close()
  }

  /** Closing a new item that wasn't saved gives it up. */
  override close(): void {
    if (this.isNew) this.trigger(this.EVENTS.CREATE_CANCEL, { item: plain(this.item) })
    super.close()
  }

  override _tplContent(): ReactNode {
    return (
      <PanelFrame
        title={this.title}
        focusesField={this.isNew}
        submitText={this.hasSubmitButton ? this.lang.drive.details.form.saveBtn : undefined}
        isBusy={this.isBusy}
        staysOpen={this.staysOpen}
        onSubmit={() => this._onPrimaryActionClick()}
        onCancel={this._hideCancelButton ? undefined : () => this.cancelItemClick()}
      >
        {this.hint && <p className="help-block">{this.hint}</p>}
        {this.renderPropertyFields()}
      </PanelFrame>
    )
  }

  protected renderPropertyFields(): ReactNode {
    return this.fields.map((field) => (
      <PropertyField
        key={field}
        field={field}
        values={this.values}
        error={this.errors[field]}
        onChange={this.proxy(this._onFormChanged)}
        onUpload={this.proxy(this._onCoverChosen)}
        onPrompt={this.proxy(this.prompt)}
        onBlur={() => this.validateFormOnBlur && this.validate([field])}
      />
    ))
  }
}
