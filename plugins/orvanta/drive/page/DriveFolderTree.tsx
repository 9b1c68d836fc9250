import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { DRIVE_CONSTANTS, SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { readAllPages } from '#foundation/rest/readAllPages.ts'
import type { TreeItem, TreeRequest } from '#ui-kit/legacy/lists/TreeSource.ts'
import { TreeView } from '#ui-kit/legacy/lists/TreeView.tsx'
import type { MenuEntry } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'
import { FolderNameInput, type FolderNameInputProps } from '../FolderNameInput.tsx'
import { dragging } from '../list/dragging.ts'
import { folderName } from '../list/itemLabels.ts'
import type { Folder } from '../list/toListRequest.ts'
import { explainNoFolder, inQuotes } from '../notices.ts'
import { plain } from '../plain.ts'
import { browse } from '../services/browse.ts'
import type { DriveRights, Provider } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'

/** A folder or the top of a source, as the trees know it. */
export interface FolderRecord extends Folder, Pick<Provider, 'connected' | 'external' | 'domain'> {
  id: string
  name: string
  objectType: string
  rights?: DriveRights
  hasChildren?: boolean
}

export type FolderNode = TreeItem & FolderRecord

export interface FolderAction extends MenuEntry {
  action: () => unknown
}

const NEW_FOLDER_ID = 'tmp'
const PAGE_SIZE = 500

/** One of the drive page's trees. Its folders are read as they are opened. */
export class DriveFolderTree extends TreeView {
  declare root: Provider[]
  declare label: string
  /** The selected folder, while this tree holds the page's selection. */
  declare currentDirectory?: FolderRecord
  declare menuOf: (folder: FolderRecord) => FolderAction[]
  /** The folder whose name is being typed. */
  declare editor?: FolderNameInputProps & { id: string }

  /** The page notes the open folder in its address. */
  override get SELECTION_STATE(): string {
    return ''
  }

  override afterRender(): void {
    super.afterRender()
    this.treeDOM?.setAttribute('aria-label', this.label)
  }

  override async fetchTreeData({ data: { id } }: TreeRequest): Promise<object[]> {
    const node = this.findFolder(id)
    if (!node) return plain(this.root).map((provider) => this._preProcessFolderData(provider))
    try {
      return await this.readFolders(node)
    } catch (error) {
      showRefusal(error, this.lang.drive.errors.loadFolders)
      throw error
    }
  }

  _preProcessFolderData(raw: Partial<FolderRecord> & { id: string }): FolderRecord {
    const { id, sourceType, sharedCategoryId, userRepoId, connected, external, domain, rights, isSharedWithSchool } =
      raw
    const name = folderName(raw)
    const hasChildren = connected === false ? false : (raw.hasChildren ?? true)
    const objectType = raw.objectType?.toUpperCase() ?? 'UNDEFINED'
    return {
      id,
      name,
      text: name,
      objectType,
      sourceType,
      sharedCategoryId,
      userRepoId,
      connected,
      external,
      domain,
      rights,
      isSharedWithSchool,
      hasChildren,
    }
  }

  findFolder(id?: string): FolderNode | undefined {
    return id ? (this.findItemById(id) as FolderNode | undefined) : undefined
  }

  /** A node as plain data, without its children. */
  recordOf(node: TreeItem): FolderRecord {
    return this._preProcessFolderData(node as FolderNode)
  }

  /** The panel chooses what is selected at first, as only one of its trees may. */
  override _autoSelectFirstItem(): void {}

  override _onItemSelect(node: TreeItem, sync?: unknown): void {
    const path = this.findItemPath(node).map((step) => this.recordOf(step))
    this.currentDirectory = path.at(-1)
    this.trigger(this.EVENTS.TREE_SELECTION_CHANGED, { item: this.currentDirectory, path, sync })
  }

  override clearSelection(): void {
    this.currentDirectory = undefined
    super.clearSelection()
  }

  /** Opens the folders of a path as far as the tree has them, and gives the last one. */
  async reach(ids: readonly (string | undefined)[]): Promise<FolderNode | undefined> {
    while (!this.source._loaded && !this.isDestroyed) await this.source.read()
    let reached: FolderNode | undefined
    for (const id of ids) {
      // A folder that was made elsewhere may be newer than the tree.
      if (reached && !this.findFolder(id)) await this.refresh([reached])
      const node = this.findFolder(id)
      if (!node) break
      if (reached) reached.expanded = true
      reached = node
    }
    return reached
  }

  async open(node: FolderNode): Promise<void> {
    if (!node._loaded && node.hasChildren) await this.refresh([node])
    node.expanded = true
  }

  /** Reads the folders in these nodes again, by default in all that have been opened. Nodes that stay keep their state. */
  async refresh(nodes = [...this.source.all()].filter(({ _loaded }) => _loaded) as FolderNode[]): Promise<void> {
    // A node that can't be read is gone, which its parent's list shows, or stays as it is.
    const lists = await Promise.all(nodes.map((node) => this.readFolders(node).catch(() => undefined)))
    const read = nodes.flatMap((node, index) => (lists[index] ? [{ node, folders: lists[index] }] : []))
    for (const { node, folders } of read) this.source.follow(folders, node)
    for (const { node, folders } of read) {
      for (const child of node.items.slice(folders.length)) if (child.id !== NEW_FOLDER_ID) this.source.remove(child)
      node.hasChildren = node.items.length > 0
    }
  }

  /** Lets the user type a name for a new folder in the parent, and makes it. A refused name stays in the field. */
  async createDirectory(parentId: string, refusedName?: string): Promise<FolderRecord | undefined> {
    const { defaultFolderName, errors } = this.lang.drive
    const parent = this.findFolder(parentId)
    const left = this.editor
    if (!parent || (left && refusedName)) return undefined
    // A refused name that was left in its field goes on here.
    left?.onFinish()
    await this.open(parent)
    const placeholder = this.source.insert({ id: NEW_FOLDER_ID, objectType: 'CATEGORY' }, parent, 0)
    const name = await this._createFolderNameInput(placeholder, defaultFolderName, refusedName ?? left?.value)
    this.source.remove(placeholder)
    this.findNode(parent)?.focus()
    if (!name) return undefined
    if (parent.items.some((child) => child.get('name') === name)) {
      showError(stringFormat(errors.duplicateFolderName, inQuotes(name)), 4000)
      return this.createDirectory(parentId, name)
    }
    try {
      const folder = await ResourceProviderService.createCommunityFolder(name, parentId, parent.sourceType)
      if (this.isDestroyed) return undefined
      Object.assign(parent, { _loaded: true, expanded: true })
      const later = parent.items.findIndex((child) => compareNames(name, child.get('name')) < 0)
      const node = this.source.insert(this._preProcessFolderData(folder), parent, later < 0 ? undefined : later)
      await this.selectItem(node)
      this.findNode(node)?.focus()
      return this.recordOf(node)
    } catch (error) {
      showError(explainNoFolder(error, name, errors.renameFolder), 4000)
      // The folder may have been deleted, or the user taken out of it.
      await this.refresh()
      return this.isDestroyed ? undefined : this.createDirectory(parentId, name)
    }
  }

  /** The trimmed name that the user has typed in the place of the node's; none when cancelled, or left as it stood there. */
  _createFolderNameInput({ id }: TreeItem, placeholder?: string, value?: string): Promise<string | undefined> {
    return new Promise((resolve) => {
      const onFinish = (name?: string, isLeft?: boolean) => {
        this.editor = undefined
        resolve(isLeft && name === value ? undefined : name)
      }
      this.editor = { id, placeholder, value, onFinish }
    })
  }

  override _nodeConfigurationSelect(node: TreeItem, { target }: Event | MouseEvent): void {
    this.showMenu(target as Element, this.menuOf(node as FolderNode), ({ action }) => action())
  }

  override _nodeTemplate(item: TreeItem): ReactNode {
    const node = item as FolderNode
    const { editor } = this
    const label = stringFormat(this.lang.drive.tree.menuLbl, node.name)
    const showMenu = (event: MouseEvent) => {
      event.stopPropagation()
      this._nodeConfigurationSelect(node, event)
    }
    const canDrag = node.objectType === 'CATEGORY' && node.rights?.move
    return (
      <>
        <span className={clsx('k', iconOfNode(node))} aria-hidden />
        {editor?.id === node.id ? (
          <FolderNameInput value={editor.value} placeholder={editor.placeholder} onFinish={editor.onFinish} />
        ) : (
          // "Move" among an item's actions does the same by keyboard.
          <span
            // Lets Chromium name the node by what can be dragged.
            role="none"
            className="ov-drive-tree__name ov-cut"
            title={node.name}
            draggable={canDrag}
            onDragStart={() => (dragging.items = [this.recordOf(node)])}
          >
            <bdi>{node.name}</bdi>
          </span>
        )}
        {!editor && this.selected === node && this.menuOf(node).length > 0 && (
          <button
            type="button"
            className="ov-button button-tertiary p-icon-ellipsis-v js-configuration"
            data-tt="tooltip"
            title={label}
            onClick={showMenu}
          />
        )}
      </>
    )
  }

  private async readFolders(node: FolderNode): Promise<FolderRecord[]> {
    const top = this.findItemPath(node)[0] as FolderNode
    const isRepository = node.sourceType === SOURCE_TYPES.USER_REPO
    const repoId = isRepository ? (top.userRepoId ?? '') : top.id
    const id = isRepository && node === top ? null : node.id
    const folders = await readAllPages((pageNumber) => {
      const paging = { pageNumber: pageNumber + 1, pageSize: PAGE_SIZE }
      const filter = { objectTypes: ['CATEGORY'] }
      return browse(id, repoId, node.sourceType, filter, null, paging, null, node.sharedCategoryId)
    })
    const { external, connected } = node
    return folders.map((folder) => this._preProcessFolderData({ ...folder, external, connected }))
  }
}

function iconOfNode({ id, objectType, sourceType, external, expanded }: FolderNode): string {
  const isTop = objectType === 'UNDEFINED'
  if (id === SHARED_ROOT_ID || objectType === 'MICRO_COMMUNITY') return 'p-icon-user-group k-whiteboard'
  if (isTop && external)
    return `${id in DRIVE_CONSTANTS.PROVIDERS ? 'p-icon-cloud-download' : 'p-icon-chain'} k-assessment`
  if (isTop && sourceType === SOURCE_TYPES.USER_COMMUNITY) return 'p-icon-mortar-board k-whiteboard'
  return `${expanded ? 'p-icon-folder-open' : 'p-icon-folder'} k-folder`
}
