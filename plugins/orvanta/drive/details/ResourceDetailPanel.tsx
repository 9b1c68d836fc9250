import clsx from 'clsx'
import type { ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import type { LegacyView, ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import { DropdownMenuView } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'
import { colorOf, iconOf, kindLabel } from '../list/itemLabels.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { plain } from '../plain.ts'
import { getComponentType } from '../services/componentTypes.ts'
import type { RawResource } from '../services/DriveResource.ts'
import { type Arrival, arrivals } from '../uploads/arrivals.ts'
import { printRubric, type Subject } from './actionHandlers.tsx'
import { EditPropertiesViewFactory } from './BulkPropertiesForm.ts'
import { ConvertButton, canConvert } from './ConvertButton.tsx'
import { type DriveItemAction, DriveItemActions } from './DriveItemActions.ts'
import { NEW_ITEM_ID } from './DriveItemForm.tsx'
import { followPublishing } from './followPublishing.ts'
import { ItemFacts } from './ItemFacts.tsx'
import { ItemPreview } from './ItemPreview.tsx'
import { confirmSharedEdit } from './questions.tsx'

/**
 * The details beside the item are untyped, so handlers convert them where they use them, such as
 * with String() or Boolean().
 */
interface ItemEvent {
  item: Subject
  [detail: string]: unknown
}

/** The selected item with its preview, properties and actions, or the number of several with what they have in common. */
export class ResourceDetailPanel extends ActionPanel {
  /** In the place of the drive's own table. */
  declare actionSet?: Record<string, DriveItemAction>
  /**
   * When set, ItemFacts gets no click handler and names the folder as plain text.
   */
  declare disableLocationLink?: boolean
  /** What has a full-size preview shows it inside the panel. */
  declare showPreviewInDetail?: boolean
  declare hasStandards: boolean
  declare item?: Subject
  /** The preview's own record, which a like or a comment leaves as it is. */
  declare previewed?: ListedItem
  /**
   * The page last reported by the preview; showPreview() sends it along as initialCardNumber.
   */
  declare previewedPage?: number
  /**
   * The tab last reported by the preview, needed for printing a rubric.
   */
  declare previewedTab?: number
  declare loadingDetail: boolean
  declare rowMenu?: DropdownMenuView

  override get EVENTS() {
    return {
      ...super.EVENTS,
      ITEM_ADDED: 'item:added',
      ITEM_UPDATED: 'item:updated',
      BULK_EDIT_PROPERTIES: 'items:updated',
      ITEM_DELETED: 'item:deleted',
      ITEM_MOVED: 'item:moved',
      ITEM_OPENED: 'item:opened',
      TOGGLE_PROTECT: 'item:protect',
      TOGGLE_FEATURED: 'item:featured',
      SHOW_ITEM_PREVIEW: 'item:preview',
      PATH_NAVIGATE: 'path:navigate',
    }
  }

  override get elementCls(): string {
    return 'panel-container ov-item-details'
  }

  override init(options: object): void {
    // The options are spread last, so a caller can override each of these defaults.
    super.init({ hasStandards: AppConfig.hasStandards(), loadingDetail: false, disableSpreadMenu: true, ...options })
  }

  override async renderFormAction(): Promise<void> {
    await super.renderFormAction()
    // An item may have been loaded before there was a menu, when loadActions() had nothing to
    // fill. Its actions are therefore loaded again once the base class has done its part.
    await this.loadActions()
  }

  /** Shows an item, or several as a list. The same item is shown anew only when forced. */
  override loadResource(resource?: Partial<ListedItem> | Partial<ListedItem>[], isForced = false): void {
    // Comes before the early returns, so that a call without a resource, or with the item already
    // shown, ends the loading state too.
    this.loadingDetail = false
    if (!resource) return
    // Wrapping and flattening lets one item and a list take the same path. A missing componentType
    // is derived from the objectType, since the preview relies on having one.
    const items = [plain(resource)]
      .flat()
      .map(
        (item) => ({ ...item, componentType: item.componentType || getComponentType(item.objectType) }) as ListedItem,
      )
    const first = items[0]!
    // Showing the same item again would restart its preview and forget the page and tab. Items
    // without an id never count as the same, and a list is always taken anew.
    if (!Array.isArray(resource) && !isForced && first.id && first.id === this.item?.id) return
    const name = stringFormat(this.lang.drive.details.selectedItems, items.length)
    // A selection is recognised by its items: the content then lists their names and leaves out
    // the facts and the lesson button. The list is taken to hold at least one item, whose
    // sourceType stands for them all.
    const selection = { id: '', objectType: '', componentType: '', sourceType: first.sourceType, name, items }
    this.item = Array.isArray(resource) ? selection : first
    this.previewed = Array.isArray(resource) ? undefined : first
    // Page and tab belong to the preview that reported them; if kept, they would be applied to the
    // next item.
    this.previewedPage = undefined
    this.previewedTab = undefined
    void this.loadActions()
  }

  /** The next item's details are on their way: nothing can be done with the last one meanwhile. */
  showLoading(): void {
    this.loadingDetail = true
  }

  /** Opens the item's actions as a menu at a control elsewhere, such as in its row. */
  async showMenu(anchor: Element, onChoose: () => void): Promise<void> {
    // Waits for the actions, or the menu could still list those of the item before.
    await this.loadActions()
    if (!this.rowMenu) {
      this.rowMenu = new DropdownMenuView({ align: 'right' })
      this.rowMenu.bind(this.rowMenu.EVENTS.MENU_SELECTION_CHANGED, ({ item }: { item: { id: string } }) => {
        onChoose()
        this.forceAction(item.id)
      })
    }
    // Only what a menu entry needs is copied. The id is enough to lead a choice back to its action
    // through forceAction().
    const entries = this.formAction?.shown.map(({ id, text, icon }) => ({ id, text, icon })) ?? []
    this.rowMenu.setDataSource(entries)
    // An item without actions opens no empty menu.
    if (entries.length > 0) await this.rowMenu.show(anchor)
  }

  showPreview(): void {
    this.trigger(this.EVENTS.SHOW_ITEM_PREVIEW, { item: { ...this.item, initialCardNumber: this.previewedPage } })
  }

  override async _onFormActionSelected({ action, item }: { action: DriveItemAction; item: unknown }): Promise<void> {
    // Actions without a class have no panel to open.
    if (!action.actionClass && !action.loadActionClass) return
    // Asked before the class is loaded and the panel created, so a "no" leaves nothing to undo.
    if (action.action === 'EDIT_METADATA' && !(await confirmSharedEdit(item as Subject))) return
    try {
      // A class at hand is used directly, otherwise it is loaded now; the check at the top
      // guarantees one of the two. Failures in loading or creating the panel end in the same
      // notice.
      const ActionClass = action.actionClass ?? (await action.loadActionClass!())
      this.prompt(await this._createActionClass(ActionClass, action, item))
    } catch (error) {
      showRefusal(error, this.lang.drive.details.addtomyresources.importError)
    }
  }

  override async _createActionClass(
    ActionClass: ViewClass,
    action: DriveItemAction,
    item: unknown,
  ): Promise<LegacyView> {
    // For editing properties the given ActionClass is passed over, and the factory makes the form
    // from the item. Panels made either way are listened to before they are returned, so their
    // reports aren't lost.
    const panel =
      action.action === 'EDIT_METADATA'
        ? EditPropertiesViewFactory.create(item as Subject, plain(action.actionClassConfig))
        : await super._createActionClass(ActionClass, action, item)
    this.listenTo(panel)
    return panel
  }

  /** Passes on what a panel of an action reports, by whichever of these events it has. */
  listenTo(panel: LegacyView): void {
    const { EVENTS } = this
    const pass = (event: string) => (details: object) => this.trigger(event, details)
    const update = this.proxy(this._onItemUpdated)
    // Whoever has left the drive at that may be back, in another list.
    const add = (details: { item: RawResource }) =>
      this.isDestroyed
        ? arrivals.publish({ item: details.item, isAwaited: false } satisfies Arrival)
        : this.trigger(EVENTS.ITEM_ADDED, details)
    // The keys are names in a panel's EVENTS, not the event strings themselves. Entries with
    // update also change what is shown here, while those with pass only send the event on, partly
    // under another name: ITEM_CREATED and FOLDER_CREATED both go out as ITEM_ADDED.
    const handlers: Record<string, (event: ItemEvent) => unknown> = {
      ITEM_UPDATED: update,
      ITEM_PUBLISHED: update,
      ITEM_UNPUBLISHED: update,
      SAVE_SHARING_MODE: update,
      COMMENT_COUNT: update,
      BULK_EDIT_PROPERTIES: pass(EVENTS.BULK_EDIT_PROPERTIES),
      ITEM_MOVED: pass(EVENTS.ITEM_MOVED),
      ITEM_CREATED: pass(EVENTS.ITEM_ADDED),
      ITEM_DUPLICATED: add,
      FOLDER_CREATED: pass(EVENTS.ITEM_ADDED),
      SHOW_ITEM_PREVIEW: () => this.showPreview(),
      POLL_RESOURCE_STATUS: this.proxy(this._checkResourceStatus),
      // Only a placeholder goes with its form.
      CREATE_CANCEL: ({ item }) => item?.id === NEW_ITEM_ID && this.trigger(EVENTS.ITEM_DELETED, { item }),
    }
    for (const [name, handle] of Object.entries(handlers)) {
      // Binds just the events that the panel declares. ResourceCommentsView, for example, has
      // COMMENT_COUNT as 'comment:count', which ends in _onItemUpdated(); a name that it lacks
      // gives undefined and is skipped.
      const event = panel.EVENTS[name]
      if (event) panel.bind(event, handle)
    }
  }

  _onItemUpdated({ item }: { item: Subject }): void {
    // showChange() ignores an item that is no longer shown, but the event goes out regardless, so
    // listeners learn of late changes too.
    this.showChange(plain(item))
    this.trigger(this.EVENTS.ITEM_UPDATED, { item: plain(item) })
  }

  /**
   * An event without an item means the one shown at that moment. It is held until the callback
   * brings the productId, so selecting something else meanwhile doesn't mix up the two.
   */
  _checkResourceStatus({ item = this.item!, publishTrackerId }: ItemEvent): void {
    followPublishing(String(publishTrackerId), (productId) =>
      this._onItemUpdated({ item: { ...plain(item), productId } }),
    )
  }

  /**
   * The type is split off to choose the branch, and the remaining details are what listeners get.
   * Types not named here have no effect.
   */
  override _onFormActionComplete({ type, ...details }: ItemEvent): void {
    const { EVENTS } = this
    const { item } = details
    if (type === 'DELETE') this.trigger(EVENTS.ITEM_DELETED, details)
    else if (type === 'OPEN') this.trigger(EVENTS.ITEM_OPENED, details)
    else if (type === 'PREVIEW') this.showPreview()
    else if (type === 'PRINT_RUBRIC') printRubric(item, this.previewedTab)
    else if (type === 'LIKE') this._onItemUpdated({ item })
    else if (type === 'PROTECT') {
      const isProtected = Boolean(details.protectedState)
      // Both flags are set alike, so it doesn't matter which of them is read. The event below
      // carries the details as they came, not this changed copy.
      this.showChange({ ...item, protectedItem: isProtected, protectedObject: isProtected })
      this.trigger(EVENTS.TOGGLE_PROTECT, details)
    } else if (type === 'FEATURED') {
      this.showChange({ ...item, featured: Boolean(details.featured) })
      this.trigger(EVENTS.TOGGLE_FEATURED, details)
    }
  }

  override destroy(): void {
    // The row menu is created by hand and isn't part of the rendered content, so it has to be
    // taken down separately.
    this._destroyProperty(this.rowMenu)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { item, previewed } = this
    const { details } = this.lang.drive
    // Holds the stored entry if it carries an error, and is falsy otherwise. In a failure the
    // error message takes the place of preview, facts and buttons.
    const failure = item?.driveEntry?.error && item.driveEntry
    const play = this.formAction?.shown.find(isPlay)
    const isSingle = item && !item.items && !failure
    return (
      <section
        className={clsx('ov-item-details__body', this.loadingDetail && 'mod-loading')}
        aria-label={details.regionLbl}
        inert={this.loadingDetail}
      >
        {previewed && !failure && (
          <ItemPreview
            item={previewed}
            isFull={this.showPreviewInDetail && DriveItemActions.hasFullPreview(previewed)}
            onPageDidChange={(page) => (this.previewedPage = page)}
            onTabDidChange={(tab) => (this.previewedTab = tab)}
          />
        )}
        <header>
          {isSingle && (
            <span className={clsx('object-label', colorOf(item.objectType))}>
              <span className={iconOf(item.objectType)} aria-hidden />
              {kindLabel(item.objectType)}
            </span>
          )}
          <h2 dir="auto">{item?.name}</h2>
        </header>
        <div className="ov-item-details__actions ov-buttons" hidden={Boolean(failure)}>
          {play && <Button buttonType={1} icon={play.icon} text={play.text} action={() => this.forceAction(play.id)} />}
          <div {...bind(this, { element: 'panelHeaderDOM' })} />
        </div>
        {isSingle && this.offersLesson && <ConvertButton item={item} />}
        {isSingle && (
          <ItemFacts
            item={item}
            hasStandards={this.hasStandards}
            onLocationClick={
              this.disableLocationLink
                ? undefined
                : () => this.trigger(this.EVENTS.PATH_NAVIGATE, { item, path: item.path })
            }
          />
        )}
        {item?.items && (
          <ul className="ov-item-details__selection">
            {item.items.map(({ id, name, objectType }) => (
              <li key={id} className={colorOf(objectType)}>
                <span className={iconOf(objectType)} aria-hidden />
                <span className="ov-cut">{name}</span>
              </li>
            ))}
          </ul>
        )}
        {failure && (
          <EmptyState
            wrapperCls="p-icon-warning"
            title={details.errors.loadTitle}
            description={
              failure.errorKeys?.includes('error.access.denied') ? details.errors.loadDenied : details.errors.loadFailed
            }
          />
        )}
      </section>
    )
  }

  private showChange(item: Subject): void {
    // Reports can arrive after another item was selected and must not replace it. The first test
    // matters because two missing ids would otherwise count as equal.
    if (!item.id || item.id !== this.item?.id) return
    const looksElse = item.thumbnailResourceId !== this.item.thumbnailResourceId
    // ItemPreview loads again whenever it gets another object, so previewed is replaced only for a
    // new picture or a different number of users. Going from 3 users to 4 redraws the preview; a
    // like, with 3 before and after, leaves it running.
    const isOfOthers = item.driveEntry?.users?.length !== this.item.driveEntry?.users?.length
    if (looksElse || isOfOthers) this.previewed = item
    this.item = item
    // What can be done may depend on what has just changed, so the menu is filled again.
    void this.loadActions()
  }

  /**
   * Decides both whether the lesson button appears and whether an action may be the main one, so
   * the two don't compete. A caller's own actionSet rules the lesson out.
   */
  private get offersLesson(): boolean {
    return !this.actionSet && Boolean(this.item && canConvert(this.item))
  }

  /** The first action that the item is capable of is the main one, unless it can be played or become a lesson. */
  private async loadActions(): Promise<void> {
    const { formAction: menu, item } = this
    // An item that failed to load is no subject for actions, yet the menu is still filled, with
    // undefined, so that it doesn't keep those of the item before.
    const subject = item?.driveEntry?.error ? undefined : item
    const shown = (await menu?.populateActions(subject, this.actionSet ?? DriveItemActions.actionSet(this.lang))) ?? []
    const [main] = shown
    // If DELIVER comes second, it has a button of its own and no action is made the main one. If
    // it comes first, isPlay() is false for it and it becomes the main one itself. DELETE is never
    // given that place, even when it is the only action.
    if (main && main.id !== 'DELETE' && !this.offersLesson && !shown.some(isPlay)) main.kind = 1
  }
}

/** Where playing comes first of all, it is the menu's own button. */
const isPlay = ({ id }: { id: string }, index: number) => ['DELIVER', 'ASSIGN'].includes(id) && index > 0
