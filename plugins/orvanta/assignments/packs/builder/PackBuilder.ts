/*
 * Joins the member tree, its toolbars and the panel on the right, and carries what is done in them
 * to the drive service. Events from the tree and toolbars arrive here, and the changes that follow
 * are made in the tree by its own methods. A member made from the menu first stands in the tree as
 * a node without an id, and gets one when its form is saved. Deletions reach the tree after the
 * server has agreed, whereas moves show first and are taken back on failure.
 */
import './packs.css'
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { DriveItemActions } from '#drive/details/DriveItemActions.ts'
import { ResourceDetailPanel } from '#drive/details/ResourceDetailPanel.tsx'
import { loadItemDetails } from '#drive/list/loadItemDetails.ts'
import { type ListedItem, prepareItem } from '#drive/list/prepareItem.ts'
import { inBold, showSuccess } from '#drive/notices.ts'
import { plain } from '#drive/plain.ts'
import { DriveItemService } from '#drive/services/DriveItemService.ts'
import { sanitizeResource } from '#drive/services/sanitizeResource.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { BuilderModule, type BuilderPanel } from '../../frame/BuilderModule.tsx'
import type { BuilderPropertyForm } from '../../frame/BuilderPropertyForm.tsx'
import { PACK_TYPES } from '../memberTypes.ts'
import type { Member } from '../packRecords.ts'
import type { ChosenAction } from './AddMenu.ts'
import type { BuilderSetup } from './BuilderSetup.ts'
import type { PackNode, PackTree } from './PackTree.tsx'
import { PackDetailsToolbar, PackTreeToolbar } from './toolbars.tsx'

/** Edits a pack or a course, as its setup says: the tree of its members beside the form or details of one. */
export class PackBuilder extends BuilderModule<Member> {
  declare setup: BuilderSetup
  declare leftPanel: PackTree
  /** Settles when the moves so far are stored, or taken back. */
  declare private moving?: Promise<void>

  override init({ setup, ...options }: { setup: BuilderSetup }): void {
    super.init({ layoutMod: this.LAYOUT_MODIFIERS.RIGHT_CONSTRAIN, ...options })
    this.setup = setup
  }

  override createEntity(record: Member, folderId?: string): Promise<Member> {
    return this.setup.create(record, folderId)
  }

  override updateEntity({ id }: Member, changes: object): Promise<Member> {
    // The id comes last, so nothing in the changes can redirect the update to another item.
    return DriveItemService.updateItemDetail({ ...changes, id }) as Promise<Member>
  }

  override _constructLeftPanel(): PackTree {
    const tree = new this.setup.Tree({ setup: this.setup })
    tree.bind(tree.EVENTS.ACTION_SELECTED, this.proxy(this._toolBarActionSelected))
    return tree
  }

  override _constructLeftPanelToolbar(): PackTreeToolbar {
    const toolbar = new PackTreeToolbar({ setup: this.setup })
    toolbar.bind(toolbar.EVENTS.ACTION_SELECTED, this.proxy(this._toolBarActionSelected))
    // Each move is passed with its opposite, which undoes it if it cannot be stored.
    toolbar.bind(toolbar.EVENTS.MOVE_UP, ({ treeItem }: ChosenAction) => this.move(treeItem, 'moveUp', 'moveDown'))
    toolbar.bind(toolbar.EVENTS.MOVE_DOWN, ({ treeItem }: ChosenAction) => this.move(treeItem, 'moveDown', 'moveUp'))
    return toolbar
  }

  override _constructRightPanelToolbar(): PackDetailsToolbar {
    const toolbar = new PackDetailsToolbar({ setup: this.setup })
    toolbar.bind(toolbar.EVENTS.RESET, () => this.askToReset())
    toolbar.bind(toolbar.EVENTS.DELETE, ({ item }: { item: PackNode }) => this.deleteMember(item))
    return toolbar
  }

  override _constructRightPanel(node: PackNode, objectType?: string): BuilderPanel {
    // Placeholders need a form because there is nothing stored to load. Containers show one too,
    // and other stored members get their details.
    const hasForm = !node.id || this.leftPanel.isContainer(node)
    return hasForm ? this._constructPropertyPanel(node, objectType) : this.constructDetails(node)
  }

  override _constructPropertyPanel(node: PackNode, objectType?: string): BuilderPropertyForm {
    const form = super._constructPropertyPanel(node, objectType)
    const tree = this.leftPanel
    if (tree.isContainer(node)) {
      return Object.assign(form, { _fixedTitle: this.setup.formTitles()[node.objectType] })
    }
    // Cancelling drops the placeholder, which exists nowhere but in the tree.
    form.bind(form.EVENTS.CREATE_CANCEL, () => tree.removeMember(node))
    return Object.assign(form, {
      _hideCancelButton: false,
      _isCreatingEmptyItem: true,
      // The container is looked up when the form is saved, and its id tells the drive where the
      // new item goes.
      _createItem: (values: object) =>
        DriveItemService.createEmptyItem({ ...values, objectType }, tree.containerAt(node).id),
    })
  }

  override async saveEntityItem(panel?: BuilderPanel): Promise<unknown> {
    // An untouched placeholder is not stored. A panel without isDirty counts as untouched here,
    // while panels of other kinds go straight to the inherited save.
    if (!panel?._isCreatingEmptyItem || panel.isDirty?.()) return super.saveEntityItem(panel)
    clearNotices()
    showNotice({ type: 'warning', text: this.setup.texts().creatingMsg })
    // Rejecting, rather than returning, keeps the caller from taking the save as done.
    throw new Error('The new member has not been filled in')
  }

  async _toolBarActionSelected({ treeItem, menuItem }: ChosenAction): Promise<void> {
    // The question about unsaved work has to come first, since adding a member selects its node at
    // once.
    if (await this.mayLeave()) await menuItem.run?.(this, treeItem)
  }

  _onItemUpdated({ item: { id, name } }: { item: ListedItem }): void {
    // Just the id and name are handed on; the tree merges them over the record it holds, so the
    // other fields stay.
    this.leftPanel.updateItem({ id, name })
  }

  /** Lets the user choose in the drive. */
  choose(options: object, onChoose: (items: ListedItem[]) => unknown): void {
    const dialog = new ResourceSelectDialog({ useContentFilters: true, ...options })
    dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item?: ListedItem | ListedItem[] }) => {
      // One item and a list both end up as a list: a becomes [a], and [a, b] stays as it is. An
      // event without an item is ignored.
      if (item) onChoose([plain(item)].flat())
    })
    void this.prompt(dialog)
  }

  /** The user may have begun to type while the school was adding it: the selection then stays. */
  showAdded(container: PackNode, member: Member): void {
    // The answer may also come after the builder has been closed, when there is no tree left to
    // add to.
    if (!this.isDestroyed) this.leftPanel.addMember(container, member, !this.isUnsaved)
  }

  private constructDetails(node: PackNode): ResourceDetailPanel {
    const { EDIT, EDIT_METADATA } = DriveItemActions.actionSet(this.lang)
    const panel = new ResourceDetailPanel({ disableLocationLink: true, showPreviewInDetail: false })
    // Both ask for the right to edit, which protection takes from all but the author.
    panel.actionSet = { ...(this.setup.editableTypes.includes(node.objectType) && { EDIT }), EDIT_METADATA }
    panel.bind(panel.EVENTS.ITEM_UPDATED, this.proxy(this._onItemUpdated))
    const record = plain(node.schemaData)
    const source = record.sharedCategoryId ? SOURCE_TYPES.MICRO_COMMUNITY : SOURCE_TYPES.USER_DRIVE
    const item = prepareItem(sanitizeResource({ ...record }, undefined, source))
    // The panel is returned before the details arrive. A failure is turned into details that carry
    // the error keys, so the panel is loaded either way.
    void loadItemDetails(item)
      .catch((failure) => ({ driveEntry: { error: true, errorKeys: errorKeysOf(failure) } }))
      .then((details) => panel.loadResource({ ...item, ...details }))
    return panel
  }

  private move(node: PackNode, there: 'moveUp' | 'moveDown', back: 'moveUp' | 'moveDown'): void {
    // The tree is changed when the turn of this move comes, not at the click, so each move starts
    // from the order the one before it left.
    const store = async () => {
      const moved = this.leftPanel[there](node)
      // Without a result from the tree there is no new order to store.
      if (!moved) return
      try {
        await DriveItemService.updateItemsOrder(
          moved.map(({ id, index }) => ({ categoryObjectId: id, sortSeq: index })),
        )
      } catch (failure) {
        // Later moves are still waiting at this point, so the opposite step puts the node back
        // where it was.
        this.leftPanel[back](node)
        showRefusal(failure, this.lang.pack.builder.moveFail)
      }
    }
    // Moves run one after another: a second click during a request waits for it to settle. A
    // refused request is handled inside store, so it does not stop the moves queued behind it.
    this.moving = Promise.resolve(this.moving).then(store)
  }

  private async deleteMember(node: PackNode): Promise<void> {
    const { title, yesText, noText, success, fail } = this.setup.texts().deleteItem
    const { isLink } = node.schemaData
    const msg = stringFormat(messageOf(node), inBold(node.text))
    // Deleting a link leaves the item it points to, so that is not put to the user as final.
    const question = { title: stringFormat(title, node.text), msg, yesText, noText, isFinal: !isLink }
    if (!(await this._showConfirm({ ...question, defaultAction: 'yes' }))) return
    try {
      // The node goes only once the server has removed the item; after a refusal the tree is
      // unchanged.
      await DriveItemService.removeItem(node.id)
      this.leftPanel.removeMember(node)
      showSuccess(success)
    } catch (failure) {
      showRefusal(failure, fail)
    }
  }
}

/** What goes for good when a member is deleted. */
function messageOf({ objectType, schemaData }: PackNode): string {
  // Being a link outweighs the type: a linked UNIT gets linkMsg, an unlinked one unitMsg, and an
  // unlinked lesson msg.
  const { msg, linkMsg, unitMsg } = lang.pack.builder.deleteItem
  if (schemaData.isLink) return linkMsg
  return objectType === 'UNIT' || PACK_TYPES.includes(objectType) ? unitMsg : msg
}
