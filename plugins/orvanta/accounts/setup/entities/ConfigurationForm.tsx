/*
 * Carries an item from loading to saving for the concrete forms, which supply the title, the
 * fields, the check and the completion. After the first rendering the item is completed and a
 * snapshot of it taken; until then a spinner or a failure with a retry is shown. Fields alter the
 * item through change, and comparing it with the snapshot tells whether there is anything to save.
 * The outcome is announced by events before the form closes.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { NEW_ID } from '../SETUP_CONSTANTS.ts'
import type { ConfigItem } from './configItems.ts'
import { EntityAdminService } from './EntityAdminService.ts'

/** What the forms of accounts, roles and bands share: they load an item, change a copy, and save that. */
export abstract class ConfigurationForm<Item extends Pick<ConfigItem, 'id' | 'apiType'>> extends FormPanel {
  /**
   * The working copy: change puts a new object here and leaves the one handed in as it was.
   */
  declare item: Item
  /** The item as it was loaded; nothing until then. */
  declare snapshot?: string
  declare failure?: unknown

  override get EVENTS() {
    return {
      ...super.EVENTS,
      ITEM_CREATED: 'item:created',
      ITEM_UPDATED: 'item:updated',
      CREATE_CANCEL: 'create:cancel',
      ITEM_SAVE: 'item:save',
    }
  }

  get isNew(): boolean {
    return this.item.id === NEW_ID
  }

  /** Whether the main action is offered. */
  get _isValidToSave(): boolean {
    // A new item may be saved untouched, as a copy whose suggested name will do.
    return this.isNew || this.isDirty()
  }

  override init({ item, ...options }: { item: Item }): void {
    super.init(options)
    this.item = item
  }

  override afterRender(): void {
    super.afterRender()
    void this.loadItem(this.item)
  }

  /**
   * Also serves the retry, so the old failure is cleared first to bring back the spinner.
   */
  async loadItem(item: Item): Promise<void> {
    this.failure = undefined
    try {
      this.item = await this.complete(item)
      // Taken after the completion, so what complete adds doesn't count as a change by the user.
      this.snapshot = this.entries
    } catch (error) {
      ErrorLog.error('ConfigurationForm -> loadItem', error)
      this.failure = error
    }
  }

  override isDirty(): boolean {
    // Compares text: changing a name from 'A' to 'AB' and back leaves the form clean, because a
    // replaced member keeps its position in the object.
    return this.snapshot !== undefined && this.entries !== this.snapshot
  }

  override _onPrimaryActionClick(): void {
    this.wasSubmitted = true
    if (!this.isSound()) return
    const { item, isNew } = this
    const { errors } = this.lang.config.details
    const save = async () => {
      // The temporary id stays in the browser; a new item is sent without one.
      const entity = { ...item, id: isNew ? undefined : item.id }
      // The item as loaded goes along with the changed one; a new item has no earlier state.
      const loaded = isNew ? undefined : JSON.parse(this.snapshot!)
      const saved = await EntityAdminService.saveEntity<Item>(entity, item.apiType, loaded)
      // What the school has stored holds no password.
      if (isNew) this.trigger(this.EVENTS.ITEM_CREATED, { item: saved, tmpItem: { ...saved, id: NEW_ID } })
      else this.trigger(this.EVENTS.ITEM_SAVE, { item: saved })
      // Not this.close(), which would announce a new item as cancelled right after it was created.
      super.close()
    }
    void this.submit(save, (failure) =>
      showRefusal(failure, errors.createItemFailed, {
        'error.user.name.exists': errors.userNameExists,
        'error.email.exists': errors.userEMailNameExists,
        'error.password.rules.not.met': errors.passwordRulesNoteMet,
      }),
    )
  }

  override close(): void {
    // Reached when the form is given up, since saving goes past this method.
    if (this.isNew) this.trigger(this.EVENTS.CREATE_CANCEL, { item: this.item })
    super.close()
  }

  override _tplContent(): ReactNode {
    const isLoaded = this.snapshot !== undefined
    // Starts from the current item, which a failed completion has left unchanged.
    const retry = () => void this.loadItem(this.item)
    const waiting = this.failure ? <ListFailure failure={this.failure} onRetry={retry} /> : <Spinner />
    return (
      <PanelFrame
        key={String(isLoaded)}
        {...this.frame}
        title={this.title}
        submitText={this.lang.config.actions.save}
        canSubmit={isLoaded && this._isValidToSave}
      >
        {isLoaded ? this._fields() : waiting}
      </PanelFrame>
    )
  }

  protected change(changes: Partial<Item>): void {
    // A shallow merge: a nested list or object has to be passed whole.
    this.item = { ...this.item, ...changes }
  }

  protected abstract get title(): string

  /** The item with all that the form needs. */
  protected abstract complete(item: Item): Promise<Item>

  protected abstract isSound(): boolean

  protected abstract _fields(): ReactNode

  private get entries(): string {
    return JSON.stringify(this.item)
  }
}
