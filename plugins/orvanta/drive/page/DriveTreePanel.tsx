/*
 * Shows up to three folder trees and keeps one selection across them. After rendering, the root
 * data is loaded, a tree is made for each part that has entries, and the first path is opened
 * through `showPath`. Openings that wait for an answer run through `reaching`, so that a later
 * choice or search wins over an earlier one that is still under way. A selection in a tree comes
 * back as an event, which makes that tree the current one and is passed on to the listeners.
 * Renaming and deleting go to the service first and then reload the trees, with the selection kept
 * as near as possible.
 */
import type { ReactNode } from 'react'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import type { DropdownOption } from '#ui-kit/elements/buttons/DropdownOptions.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { BUILDER_ROUTES } from '../builderRoutes.ts'
import { removeItem } from '../details/actionHandlers.tsx'
import { acceptDrops } from '../list/dragging.ts'
import type { Folder } from '../list/toListRequest.ts'
import { explainNoFolder } from '../notices.ts'
import { fullPath } from '../search/sources.ts'
import type { DriveMenuEntry } from '../services/providerRegistry.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { upload } from '../uploads/upload.ts'
import { type CreateEntry, canCreateIn, createMenu, takesItems } from './createMenu.ts'
import { DriveFolderTree, type FolderAction, type FolderNode, type FolderRecord } from './DriveFolderTree.tsx'
import { folderIn, idsOf } from './folderAddress.ts'

/** As the root data names them. */
const TREES = ['orvantaDrives', 'teacherSpaces', 'connectedAccounts'] as const

/**
 * A key names a list in the root data, its tree in `trees` and, with `DOM` appended, the element
 * which that tree is rendered into.
 */
type TreeKey = (typeof TREES)[number]

/** The drive page's trees, of which one holds the selection, with the menus that make and change things in them. */
export class DriveTreePanel extends LegacyView {
  /**
   * The id of a folder to open first, ahead of the address. `declare` emits no field here; a real
   * one would be defined after the base constructor has run and would reset to undefined what was
   * set by then.
   */
  declare initialFolder?: string
  /** The page shows something else, such as what was found: no folder opens by itself. */
  declare showsOther?: boolean
  /**
   * Holds only the trees that have root entries. It is empty until the root data has come, which
   * `showPath` takes as "not listed yet".
   */
  declare trees: Partial<Record<TreeKey, DriveFolderTree>>
  /**
   * The tree of the latest selection. It stays set when the selection is cleared, so its presence
   * doesn't mean that a folder is selected.
   */
  declare currentTree?: DriveFolderTree
  /** Whether the list shows this folder, and not a pack or course in it, which no tree has. */
  declare isOpen?: (folder: FolderRecord) => boolean
  declare failure?: unknown
  /** Only the newest way that the trees were asked to open counts. */
  declare reaching: NewestRead

  override get EVENTS() {
    return {
      ...super.EVENTS,
      TREE_SELECTION_CHANGED: 'tree:selection:changed',
      TREE_SELECTION_RECLICK: 'tree:selection:reclick',
      ITEMS_DROPPED: 'tree:items:dropped',
      ADD_LINK: 'link:add',
      SHOW_MEMBERS: 'members:show',
    }
  }

  override get elementCls(): string {
    return 'ov-drive-tree'
  }

  override init(options: object): void {
    super.init(options)
    this.trees = {}
    this.reaching = new NewestRead()
  }

  get currentDirectory(): FolderRecord | undefined {
    return this.currentTree?.currentDirectory
  }

  /** Takes what is made or dropped into the list. */
  get openFolder(): FolderRecord | undefined {
    // Without an `isOpen` handed in, no folder counts as open and the result is undefined.
    const folder = this.currentDirectory
    return folder && this.isOpen?.(folder) ? folder : undefined
  }

  override afterRender(): void {
    super.afterRender()
    const onDrop = (items: object[], folder: FolderNode) => this.trigger(this.EVENTS.ITEMS_DROPPED, { items, folder })
    // The drop handling ends with the view. `goalAt` decides for each place whether it takes a
    // drop.
    this.untilDestroyed(acceptDrops(this.element!, { targetOf: this.proxy(this.goalAt), onDrop }))
    // Needs no catch here, since `loadTrees` keeps any error in `failure`.
    void this.loadTrees()
  }

  /** The folder at a place in the trees, and its row, if things may be put into it. */
  goalAt(element: Element) {
    const folder = Object.values(this.trees)
      .map((tree) => tree.findItem(element))
      .find(Boolean) as FolderNode | undefined
    const row = element.closest('.list-item')
    // Without the right to edit, or outside a row, there is no goal, and so nothing can be
    // dropped.
    return folder?.rights?.edit && row ? { folder, row } : undefined
  }

  async loadTrees(): Promise<void> {
    // Also run as the retry, so the earlier failure has to go first.
    this.failure = undefined
    try {
      // An answer without data, or with an empty list, counts as `{}`: no tree is made and no
      // failure is shown.
      const { data: [rootData = {}] = [] } = await ResourceProviderService.getDriveMenu(true, undefined, true)
      // The view may be gone by the time the answer comes. Trees made after that would escape
      // `destroy`.
      if (!this.isDestroyed) await this.initTreesWithRootData(rootData)
    } catch (error) {
      // Even if null or undefined was thrown, something truthy is kept, or the failure wouldn't be
      // rendered.
      this.failure = error ?? true
    }
  }

  async initTreesWithRootData(rootData: DriveMenuEntry): Promise<void> {
    const { label, teacherSpacesLbl, connectedAccountsLbl } = this.lang.drive.tree
    const labels = { orvantaDrives: label, teacherSpaces: teacherSpacesLbl, connectedAccounts: connectedAccountsLbl }
    // Absent and empty lists both drop out. Root data with nothing but `orvantaDrives` gives one
    // key, and the other two sections stay hidden.
    const keys = TREES.filter((key) => rootData[key]?.length)
    const menuOf = this.proxy(this.menuOf)
    const trees = keys.map((key) => new DriveFolderTree({ root: rootData[key], label: labels[key], menuOf }))
    // `trees` was mapped from `keys`, so the same index pairs a key with its tree. The rendering
    // below relies on this too.
    this.trees = Object.fromEntries(keys.map((key, index) => [key, trees[index]]))
    for (const tree of trees) {
      // Bound before the trees are rendered and a path is opened, so that not even the first
      // selection is missed.
      tree.bind(tree.EVENTS.TREE_SELECTION_CHANGED, this.proxy(this._onTreeSelectionChanged))
      this.bubble(tree.EVENTS.TREE_SELECTION_RECLICK, tree, this.EVENTS.TREE_SELECTION_RECLICK)
    }
    // Whoever opens a folder or searches meanwhile stays there.
    const first = await this.reaching.run(async () => {
      await Promise.all(keys.map((key, index) => trees[index]!.render(this.get(`${key}DOM`))))
      // Asked only after the rendering, so a search made in the meantime still counts.
      return this.showsOther ? undefined : this.firstPath()
    })
    // There is no answer if something newer has taken over or a search is shown. `false` because
    // the list doesn't show this folder yet.
    if (first?.answer) await this.showPath(first.answer, false)
  }

  /** Opens and selects the last folder of a path that a tree has. With `sync` the list shows it already. */
  async showPath(ids: readonly (string | undefined)[], sync = true): Promise<void> {
    // The first id picks the tree by its root entries, and the rest lead down in it. With
    // `['drive', 'angles']`, the tree that has `drive` as a root is asked to reach `angles`.
    const trees = Object.values(this.trees)
    // Once there are any, they open where the address leads.
    if (trees.length === 0) {
      this.showsOther = false
      return
    }
    const tree = trees.find(({ root }) => root.some(({ id }) => id === ids[0]))
    // Once there are trees, an empty path or an unknown root ends here and leaves nothing
    // selected.
    if (!tree) return this.clearSelection()
    // Reaching a folder may have to wait. If another opening or a selection came first, there is
    // no answer and this path is given up.
    const node = (await this.reaching.run(() => tree.reach(ids)))?.answer
    if (!node || this.isDestroyed) return
    // The selection event calls `reaching.drop()`. By now this path's own run is over, so it
    // doesn't cancel itself.
    await tree.selectItem(node, sync, true)
    await tree.open(node)
  }

  /** Opens the folder that the address names, else the user's drive. */
  showAddressed(): Promise<void> {
    return this.showPath(this.addressedPath(), false)
  }

  /** Whether one of the path's folders has been deleted or moved, as far as the trees have been opened. */
  isGone(path: readonly Folder[]): boolean {
    const find = (id?: string) =>
      Object.values(this.trees)
        .map((tree) => tree.findFolder(id))
        .find(Boolean)
    // A folder that isn't found is gone only if the one before it in the path has loaded its
    // children. For `drive` > `angles` with `angles` missing, that is true once `drive` is loaded;
    // before that nothing is known and the answer is false.
    return path.some(({ id, objectType }, index) => {
      // Other types are passed over, since the trees don't hold them and they would look deleted.
      const isOfTree = objectType === 'CATEGORY' || objectType === 'MICRO_COMMUNITY'
      return isOfTree && find(path[index - 1]?.id)?._loaded && !find(id)
    })
  }

  clearSelection(): void {
    this.showsOther = true
    // An opening still under way would otherwise select its folder later, over what is shown now.
    this.reaching.drop()
    this.currentTree?.clearSelection()
  }

  /** Folders have changed. The selection stays with its folder, or goes to the nearest one that is left. */
  async refresh(): Promise<void> {
    const tree = this.currentTree
    const selected = tree?.selected
    // Taken before the reload, because a folder that has vanished can no longer be traced to those
    // above it.
    const path = selected ? tree.findItemPath(selected) : []
    await Promise.all(Object.values(this.trees).map((one) => one.refresh()))
    // If something else was selected during the reload, that choice stands.
    if (!selected || this.isDestroyed || tree.selected !== selected || tree !== this.currentTree) return
    // Searches from the deepest folder upwards. With `drive` > A > B and B deleted, A is chosen.
    const left = path.findLast(({ id }) => tree.findFolder(id))
    // The path is read anew, as the folder may lie elsewhere now. Only if the very same folder
    // object is left does the list already show it; a folder that steps in for it must still be
    // loaded there.
    if (left)
      await this.showPath(
        tree.findItemPath(tree.findFolder(left.id)!).map(({ id }) => id),
        left === selected,
      )
  }

  /** Another window may have changed the folders. None of them opens by that. */
  async catchUp(): Promise<void> {
    const selected = this.currentTree?.selected
    // Remembered because `refresh` ends in `showPath`, which opens the selected folder.
    const expanded = selected?.expanded
    await this.refresh()
    // Put back only if the selection is still the same object. A folder that took its place keeps
    // its own state.
    if (selected && this.currentTree?.selected === selected) selected.expanded = expanded
  }

  _onTreeSelectionChanged({ sender: tree, ...selection }: { sender: DriveFolderTree; item: FolderRecord }): void {
    const before = this.currentTree
    // The user has chosen, so an opening that still waits for its answer must not move the
    // selection afterwards.
    this.reaching.drop()
    // Set before the event goes out, so that listeners who read `currentDirectory` get the new
    // folder.
    this.currentTree = tree
    // Only one tree may hold a selection. Within the same tree there is nothing to clear.
    if (before !== tree) before?.clearSelection()
    this.trigger(this.EVENTS.TREE_SELECTION_CHANGED, selection)
  }

  /**
   * The entry's `type` is looked at first, then `builds`, then `imports`. An entry with none of
   * them does nothing.
   */
  async _onActionSelect({ type, builds, imports }: CreateEntry): Promise<void> {
    const folder = this.currentDirectory
    if (!folder) return
    if (type === 'FOLDER') {
      // Creating yields nothing if no folder came of it, hence the optional access below.
      const made = await this.currentTree?.createDirectory(folder.id)
      // A shared folder is made to be shared.
      if (made?.objectType === 'MICRO_COMMUNITY') this.trigger(this.EVENTS.SHOW_MEMBERS, { item: made })
    } else if (type === 'ADD_LINK') this.trigger(this.EVENTS.ADD_LINK, { item: folder })
    else if (builds) AppRouter.navigate(`${BUILDER_ROUTES[builds]}directory/${folder.id}`)
    else if (imports) await upload({ ...imports, folderId: folder.id })
  }

  /** A refused name stays in the field. */
  async _onFolderRenameClick(folder: FolderRecord, tree = this.currentTree, refusedName?: string): Promise<void> {
    const { id, name: before } = folder
    const node = tree?.findFolder(id)
    // The field starts with the old name or, after a refusal, with the refused one. If the folder
    // is no longer in the tree, no field is opened.
    const name = node && (await tree?._createFolderNameInput(node, undefined, refusedName ?? before))
    // An empty or unchanged name ends the renaming without a request. It is compared with the name
    // from before the first try, so typing the old name again after a refusal also ends it.
    if (!name || name === before) return
    try {
      await ResourceProviderService.renameFolder({ id, name })
      await this.refresh()
    } catch (error) {
      showError(explainNoFolder(error, name, this.lang.drive.errors.renameFolder), 3000)
      // Asks again with the refused name filled in, and so on until a name is accepted or the
      // field is left. The tree is passed along because `currentTree` may have changed in the
      // meantime.
      if (!this.isDestroyed) await this._onFolderRenameClick(folder, tree, name)
    }
  }

  async _onFolderDeleteClick({ id, name, objectType, sourceType = '' }: FolderRecord): Promise<void> {
    const folder = { id, name, objectType, componentType: 'CATEGORY', sourceType }
    // Reloads only if something was removed. If the selected folder was deleted, `refresh` moves
    // the selection to the nearest one above it.
    if (await removeItem(folder, this.lang.drive.tree.folder.deleteTitle)) await this.refresh()
  }

  /** Forgets an outside account, on the user's wish or because its connection `isLost`. */
  async _disconnectExternalProvider({ id, name, sourceType }: FolderRecord, isLost = false): Promise<void> {
    const { provider, errors } = this.lang.drive
    try {
      await ResourceProviderService.disconnectExternalProvider(name, { id, sourceType })
    } catch (error) {
      // After a refusal the account stays in the tree as it was.
      return showRefusal(error, errors.disconnect)
    }
    // Changed in the tree only after the service has agreed.
    await this.updateAccount(id, { connected: false, userRepoId: undefined })
    // Users who disconnect an account themselves get no notice, as they know about it.
    if (isLost) showNotice({ type: 'warning', text: stringFormat(provider.lostConnection, name), timeout: 8000 })
  }

  /** Shows an account anew, whose connection has changed. */
  async updateAccount(id: string, changes: Partial<FolderRecord>): Promise<void> {
    const node = Object.values(this.trees)
      .map((tree) => tree.findFolder(id))
      .find(Boolean)
    if (!node) return
    // `hasChildren` follows `connected`, so callers must pass that along. Clearing `_loaded` has
    // the children read again when the account is next opened, instead of relying on those from
    // the earlier connection.
    Object.assign(node, changes, { hasChildren: changes.connected, expanded: false, _loaded: false })
    node.set('items', [])
    // The one-step path is matched against root entries, so the account has to be a root of its
    // tree; otherwise the selection would be cleared.
    await this.showPath([id], false)
  }

  override destroy(): void {
    // The trees were made by this view and end with it. Before they are loaded, the list is empty.
    this._destroyProperty(...Object.values(this.trees))
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { create, tree } = this.lang.drive
    // The create menu and the upload button both follow the folder that the list shows, not merely
    // the selected one.
    const folder = this.openFolder
    const entries = createMenu(folder)
    // Converts nested entries as well. The entry itself travels along as `action`, so `onSelect`
    // can hand it straight to `_onActionSelect`.
    const toOption = (entry: CreateEntry): DropdownOption => ({
      text: entry.text,
      icon: entry.icon,
      action: entry,
      children: entry.children?.map(toOption),
    })
    // Hidden rather than left out, because `initTreesWithRootData` needs the element to render the
    // tree into.
    const section = (key: TreeKey, title?: string) => (
      <div hidden={!this.trees[key]}>
        {title && <h2 className="panel-section-title">{title}</h2>}
        <div {...bind(this, { element: `${key}DOM` })} />
      </div>
    )
    // The upload button passes an entry with neither `type` nor `builds`, which takes it to the
    // upload branch of `_onActionSelect`.
    return (
      <nav aria-label={tree.label}>
        <div className="ov-drive-tree__buttons" title={entries.length ? undefined : create.unavailable}>
          <DropdownButton
            buttonCls="button-primary"
            iconCls="p-icon-plus"
            title={create.button}
            disabled={entries.length === 0}
            options={entries.map(toOption)}
            onSelect={({ action }) => this._onActionSelect(action as CreateEntry)}
          />
          <Button
            icon="p-icon-upload"
            text={create.upload}
            disabled={!takesItems(folder)}
            action={() => this._onActionSelect({ text: '', imports: { type: 'UPLOAD' } })}
          />
        </div>
        {section('orvantaDrives')}
        {section('teacherSpaces', tree.teacherSpacesLbl)}
        {section('connectedAccounts', tree.connectedAccountsLbl)}
        {Boolean(this.failure) && <ListFailure failure={this.failure} onRetry={() => this.loadTrees()} />}
      </nav>
    )
  }

  /**
   * Given to each tree as the source of a folder's menu, and built from that folder's rights and
   * type.
   */
  private menuOf(folder: FolderRecord): FolderAction[] {
    const { tree, details, provider, defaultFolderName } = this.lang.drive
    const { rights, id } = folder
    const isAccount =
      folder.objectType === 'UNDEFINED' && folder.connected && folder.sourceType !== SOURCE_TYPES.TENANT_COMMUNITY
    // An action that doesn't apply leaves a value that is no object, which the filter at the end
    // takes out. A folder with `move` but without `edit`, for example, can be deleted but not
    // renamed.
    const entries = [
      canCreateIn(folder) && {
        text: defaultFolderName,
        icon: 'p-icon-plus',
        action: () => this.currentTree?.createDirectory(id),
      },
      rights?.move &&
        rights.edit && { text: tree.rename, icon: 'p-icon-pencil', action: () => this._onFolderRenameClick(folder) },
      folder.objectType === 'MICRO_COMMUNITY' && {
        text: details.actions.members,
        icon: 'p-icon-user-group',
        action: () => this.trigger(this.EVENTS.SHOW_MEMBERS, { item: folder }),
      },
      rights?.move && {
        text: details.actions.delete,
        icon: 'p-icon-trash-o',
        action: () => this._onFolderDeleteClick(folder),
      },
      isAccount && {
        text: provider.disconnectBtn,
        icon: 'p-icon-sign-out',
        action: () => this._disconnectExternalProvider(folder),
      },
    ]
    return entries.filter((entry) => typeof entry === 'object')
  }

  /** The folder that the address asks for, else the one that was selected last, else the user's drive. */
  private async firstPath(): Promise<(string | undefined)[]> {
    // Only run once the trees are rendered, because the fallback at the end reads their roots.
    if (this.initialFolder) {
      void HashState.set('folderId', '', 'drive')
      try {
        const { path = [], driveEntry, id } = await ResourceProviderService.fetchResourceDetail(this.initialFolder)
        // The looked-up path holds the folders above, so the folder itself is handed in as well to
        // become the last step.
        return fullPath(path, { id, objectType: driveEntry.objectType }).map((step) => step.id)
      } catch (error) {
        // After the notice it goes on to the address, so a folder that can't be looked up doesn't
        // leave the page without a selection.
        showRefusal(error, this.lang.drive.list.deniedDescription)
      }
    }
    return this.addressedPath()
  }

  /** A colleague's address may name a folder that this user doesn't have. */
  private addressedPath(): (string | undefined)[] {
    const ids = idsOf(folderIn())
    const { trees } = this
    // Only the first id is checked. Whether the deeper ones exist shows when `showPath` tries to
    // reach them.
    const isKnown = Object.values(trees).some(({ root }) => root.some(({ id }) => id === ids[0]))
    // Without a drive tree this gives `[undefined]`, which matches no root, so `showPath` clears
    // the selection.
    return isKnown ? ids : [trees.orvantaDrives?.root[0]?.id]
  }
}
