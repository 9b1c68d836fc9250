/*
 * Shows the selected item and offers to edit, copy or delete it, as far as rights and the item
 * itself allow. Editing, copying and adding meet in editItem, which opens the fitting form and
 * turns its events into those of the panel. Deleting asks first, and for staff also who takes over
 * what is left. The owner of the list listens to the three panel events to keep its rows right.
 */
import type { ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { Heir } from '#tenant-server/contract/setup.ts'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { showDone } from '../notices.ts'
import { NEW_ID, SETUP_CONSTANTS } from '../SETUP_CONSTANTS.ts'
import { ConfigurationFormFactory } from './ConfigurationFormFactory.ts'
import { type ConfigItem, type ItemKind, RIGHTS_TO_CHANGE, titleOf } from './configItems.ts'
import { EntityDetailView, PerformanceBandDetailView } from './detailViews.tsx'
import { EntityAdminService } from './EntityAdminService.ts'
import { HeirChoice } from './HeirChoice.tsx'

const { EDIT, COPY, DELETE } = SETUP_CONSTANTS.ITEM_ACTIONS

/** The selected account, role or set of bands, and what can be done with it. */
export class ConfigurationItemPanel extends ActionPanel {
  declare item?: ConfigItem
  /** Grows with every item that is handed over: the same one is read again. */
  declare loads: number

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_DELETED: 'item:delete', ITEM_ADDED: 'item:added', ITEM_UPDATED: 'item:updated' }
  }

  override init(options: object): void {
    super.init({ autoPanelLayout: true, loads: 0, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    // The keyboard scrolls it.
    this.panelBodyDOM?.setAttribute('tabindex', '0')
  }

  /**
   * Called without an item it leaves the panel with no title and the hint that nothing is
   * selected.
   */
  loadItem(item?: ConfigItem): void {
    this.item = item
    this.title = item && titleOf(item)
    this.loads++
    void this.loadItemActions(item, this.listActions())
    this.scrollToTop()
  }

  editItem(edited: ItemKind & { id: string }): void {
    const form = ConfigurationFormFactory.create(edited)
    const { ITEM_CREATED, ITEM_UPDATED, ITEM_SAVE, CREATE_CANCEL } = form.EVENTS
    // Builds the handler for one panel event: it tells the user, informs the listeners, then shows
    // the item as the school has stored it.
    const announce = (event: string) => (saved: { item: ConfigItem; tmpItem?: object }) => {
      showDone(stringFormat(this.lang.config.actions.saved, titleOf(saved.item)))
      this.trigger(event, saved)
      this.loadItem(saved.item)
    }
    // To listeners both are the same thing, an item that exists and has changed.
    for (const event of [ITEM_UPDATED, ITEM_SAVE]) form.bind(event, announce(this.EVENTS.ITEM_UPDATED))
    form.bind(ITEM_CREATED, announce(this.EVENTS.ITEM_ADDED))
    // Giving up a new item is reported as a deletion whose item still has NEW_ID, so a listener
    // must look at the id before removing anything.
    form.bind(CREATE_CANCEL, (details: object) => this.trigger(this.EVENTS.ITEM_DELETED, details))
    // Opened after all bindings are in place, so no event of the form is missed.
    this.prompt(form)
  }

  override _panelContent(): ReactNode {
    const { item } = this
    if (!item) return <p className="ov-muted">{this.lang.config.list.noDetail}</p>
    if (item.objectType === 'PERFORMANCE_BAND') return <PerformanceBandDetailView item={item} />
    // The key changes with each load, so the view is mounted afresh even for the same item and
    // doesn't show what it read before an edit.
    return <EntityDetailView key={this.loads} item={item} />
  }

  private listActions(): ActionSet {
    const texts = this.lang.config.actions
    // The right depends on the kind of item; an account marked as outranking is out of reach even
    // with it.
    const mayChange = (item: ConfigItem) =>
      this.hasPermission(RIGHTS_TO_CHANGE[item.objectType]) && !(item.objectType === 'USER' && item.isOutranking)
    // Fixed roles can't be deleted, nor can people delete their own account.
    const mustStay = (item: ConfigItem) =>
      item.objectType === 'ROLE' ? item.isFixed : item.id === UserContext.personId()
    return {
      [EDIT]: { actionText: texts.edit, actionIcon: 'pencil', capable: mayChange, handler: this.proxy(this.editItem) },
      [COPY]: {
        actionText: texts.copy,
        actionIcon: 'duplicate',
        // Accounts are left out: a copy is offered for roles and bands.
        capable: (item: ConfigItem) => mayChange(item) && item.objectType !== 'USER',
        handler: this.proxy(this.copyItem),
      },
      [DELETE]: {
        actionText: texts.delete,
        actionIcon: 'trash-o',
        capable: (item: ConfigItem) => mayChange(item) && !mustStay(item),
        handler: this.proxy(this.deleteItem),
      },
    }
  }

  /** The copy is stored when its form is. */
  private copyItem(item: ConfigItem): void {
    const name = stringFormat(this.lang.config.actions.copyName, titleOf(item))
    // A role has a name where bands have a title. The copy of a fixed role is marked as not fixed,
    // or mustStay would keep it from being deleted later.
    this.editItem({ ...item, id: NEW_ID, ...(item.objectType === 'ROLE' ? { name, isFixed: false } : { title: name }) })
  }

  private async deleteItem(item: ConfigItem): Promise<void> {
    const { actions, details } = this.lang.config
    // Whoever may manage classes gets a different question about staff than others do.
    const deleteStaff = this.hasPermission('CLASS_MANAGE') ? actions.deleteStaff : actions.deleteStaffOnly
    const questions = { staff: deleteStaff, student: actions.deleteUser }
    const question = item.objectType === 'USER' ? questions[item.apiType] : actions.deleteItem
    // Two students may have one name.
    const name =
      item.objectType === 'USER' ? formatUserFullname({ ...item, namesakeLogin: item.userName }) : titleOf(item)
    // Filled by the choice inside the dialog while it is open, and read after the confirmation. It
    // stays undefined if nothing is chosen.
    let heirs: Heir[] | undefined
    try {
      // Only staff can leave folders behind. They are fetched before the dialog opens, so a
      // failure here is reported and nothing is asked or deleted.
      const folders = item.apiType === 'staff' ? await EntityAdminService.getLeftFolders(item.id) : []
      const body = (
        <>
          <p>{question}</p>
          {item.apiType === 'staff' && AppConfig.hasMarketplace() && <p>{actions.withdrawProducts}</p>}
          <HeirChoice folders={folders} onChange={(chosen) => (heirs = chosen)} />
        </>
      )
      // Declined: no notice and no event, and the item stays selected.
      if (!(await confirmRemoval(stringFormat(actions.deleteTitle, name), body))) return
      await EntityAdminService.deleteEntity(item.id, item.apiType, heirs)
    } catch (failure) {
      // Returns, so a failed deletion neither claims success nor takes the item out of the list.
      return showRefusal(failure, details.errors.deleteFailed)
    }
    showDone(stringFormat(actions.deleted, name))
    // Sent only after the school has deleted the item, as the listener removes the row without
    // reading the list again.
    this.trigger(this.EVENTS.ITEM_DELETED, { item })
  }
}
