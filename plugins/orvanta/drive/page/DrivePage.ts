import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { BodyWrapperLayout } from '#ui-kit/legacy/layouts/pageViews.tsx'
import type { Dragged } from '../list/dragging.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { ResourceListView } from '../list/ResourceListView.tsx'
import type { Folder } from '../list/toListRequest.ts'
import { isOfKind } from '../services/componentTypes.ts'
import { acceptFiles } from '../uploads/acceptFiles.ts'
import { resumeImports, upload } from '../uploads/upload.ts'
import { ProviderConnectView, UserRepoLoginView } from './connectViews.tsx'
import { takesItems } from './createMenu.ts'
import type { FolderRecord } from './DriveFolderTree.tsx'
import { DriveTreePanel } from './DriveTreePanel.tsx'
import { FOLDER, folderIn, nameOf } from './folderAddress.ts'
import { ResourceBrowserView, type Search } from './ResourceBrowserView.ts'

const QUERY = 'search'
/** The key of an item that is shown by itself. */
const ITEM = 'itemId'
/** The folders that have been open, by their names in the address. The trees don't know packs and courses, which lie below theirs. */
const openedFolders = new Map<string, Folder[]>()
/** Searches with a filter or in another source, which the address can't tell, by their names there. */
const openedSearches = new Map<string, Search>()
const LOST_CONNECTION = ['error.invalid.oauthAccessToken', DRIVE_CONSTANTS.ERROR_TYPES.INVALID_CREDENTIAL]

/** The trees beside the list. The two never call each other: the page tells each what the other has done. */
export default class DrivePage extends BodyWrapperLayout {
  declare resourceTreePanel: DriveTreePanel
  declare resourceBrowser: ResourceBrowserView
  /** In the list's place while the selected account isn't connected. */
  declare connectView?: ProviderConnectView | UserRepoLoginView
  /** As the address has named it, or the folder that was opened since. */
  declare folderName: string
  /** Likewise of the search whose results are on show; else empty. */
  declare searchName: string

  override init(options: object): void {
    super.init({ bodyWrapperCls: 'ov-body-wrapper ov-drive-page', ...options })
  }

  override afterRender(): void {
    super.afterRender()
    this.folderName = folderIn()
    this.searchName = ''
    const [filter, folderId, itemId] = ['filter', 'folderId', ITEM].map((key) => HashState.get(key, true))
    const advanceFilter = isPlainObject(filter) ? filter : undefined
    const initialQuery = advanceFilter || folderId || itemId ? '' : findSearch()?.query
    const trees = new DriveTreePanel({
      initialFolder: folderId && String(folderId),
      showsOther: Boolean(advanceFilter || itemId || initialQuery),
      isOpen: ({ id }: FolderRecord) => id === this.resourceBrowser.path.at(-1)?.id,
    })
    const browser = new ResourceBrowserView({
      advanceFilter,
      initialQuery,
      initialIgnoreProviderLoad: true,
      includeSocial: true,
      initialItemHeight: ResourceListView.INITIAL_ITEM_HEIGHTS.DETAIL_LIST,
    })
    this.resourceTreePanel = trees
    this.resourceBrowser = browser
    this.followTrees(trees, browser)
    this.followBrowser(trees, browser)
    void Promise.all([this.renderCenter(browser), this.renderLeft(trees)]).then(() => {
      if (this.isDestroyed) return
      this.takeFiles(trees, browser)
      void resumeImports()
      this.untilDestroyed(onPageReturn(() => this.catchUp(trees, browser)))
      if (itemId) browser.showItem(String(itemId))
      this.followHistory(trees, browser)
    })
  }

  /**
   * The browser's Back and Forward lead through folders and searches, and a link to an item may be pasted into the open
   * drive's address.
   */
  private followHistory(trees: DriveTreePanel, browser: ResourceBrowserView): void {
    const readPlace = () => `${folderIn()} ${searchIn()}`
    let addressed = readPlace()
    const handleHashChange = () => {
      if (!/^drive\b/.test(AppRouter.route)) return
      const itemId = HashState.get(ITEM, true)
      if (itemId) {
        // No folder is open until one is opened again.
        addressed = this.folderName = this.searchName = ''
        trees.clearSelection()
        browser.showItem(String(itemId))
        return
      }
      const place = readPlace()
      // What was just opened may still wait for its place in the history.
      const hasMoved = place !== addressed
      addressed = place
      if (!hasMoved) return
      const name = folderIn()
      const search = findSearch()
      const isShown = name === this.folderName && (search ? searchIn() : '') === this.searchName
      // An address that names nothing stands for the user's drive.
      if (isShown && (name || search)) return
      if (search) this.findAgain(name, search)
      else this.openFolder(name)
    }
    window.addEventListener('hashchange', handleHashChange)
    this.untilDestroyed(() => window.removeEventListener('hashchange', handleHashChange))
  }

  _onTreeSelectionChanged({ item, path, sync }: { item: FolderRecord; path: FolderRecord[]; sync?: boolean }): void {
    void HashState.set('filter', '', 'drive')
    this.showConnectView(item.connected === false ? item : undefined)
    if (!sync) this.noteFolder(path)
    if (item.connected !== false) this.resourceBrowser.loadDirectory({ ...item, path }, sync)
  }

  /** Only an outside source's own refusal ends its connection. */
  errorHandler({ error }: { error: unknown }): void {
    const top = this.resourceBrowser.path[0] as FolderRecord | undefined
    const isLost = errorKeysOf(error).some((key) => LOST_CONNECTION.includes(key))
    if (isLost && top?.external && top.sourceType !== SOURCE_TYPES.TENANT_COMMUNITY) {
      void this.resourceTreePanel._disconnectExternalProvider(top, true)
    }
  }

  async _onProviderConnected({ provider }: { provider: FolderRecord }): Promise<void> {
    const { id, userRepoId, domain } = provider
    await this.resourceBrowser.resourceSearch.loadProviders()
    await this.resourceTreePanel.updateAccount(id, { connected: true, userRepoId, domain })
  }

  override destroy(): void {
    this._destroyProperty(this.resourceTreePanel, this.resourceBrowser, this.connectView)
    super.destroy()
  }

  /** Each folder gets its own place in the browser's history, and so do a search and an item that a link has led to. */
  private noteFolder(path: Folder[]): void {
    const name = nameOf(path)
    const before = openedFolders.get(this.folderName)
    openedFolders.set(name, path)
    this.folderName = name
    const isSearchLeft = this.searchName !== ''
    this.searchName = ''
    if (name === folderIn() && !isSearchLeft) return void HashState.set(QUERY, '', 'drive')
    const itemId = HashState.get(ITEM, true)
    const isItemListed = itemId && this.resourceBrowser.resourceList.findItemById(String(itemId))
    const address = [QUERY, ITEM].reduce(
      (hash, key) => HashState.formatState(key, '', hash),
      HashState.formatState(FOLDER, name),
    )
    if (isItemListed || isSearchLeft || (before && !this.resourceTreePanel.isGone(before))) AppRouter.navigate(address)
    // A deleted folder's place would lead to this one once more.
    else if (before && folderIn(AppRouter.getHistoryEntry(-1)) === name) AppRouter.leave()
    else AppRouter.replace(address)
  }

  /** All searches in a row share a place. */
  private noteSearch(): void {
    if (!/^drive\b/.test(AppRouter.route)) return
    const search = this.resourceBrowser.currentSearch
    const isOwn = search.provider?.sourceType === SOURCE_TYPES.USER_DRIVE && !search.filter
    const isFromPlace = !searchIn() && (folderIn() || HashState.get(ITEM, true))
    // With the mark, a number or a phrase in quotes isn't read as a value of its own.
    this.searchName = isOwn ? `~${encodeURIComponent(search.query)}` : `-${Date.now()}`
    if (!isOwn) openedSearches.set(this.searchName, search)
    // An item that the address still names would come in place of what is found.
    const address = HashState.formatState(ITEM, '', HashState.formatState(QUERY, this.searchName))
    if (isFromPlace) AppRouter.navigate(address)
    else AppRouter.replace(address)
  }

  /** Shows the results again that were left. */
  private findAgain(name: string, search: Search): void {
    this.folderName = name
    this.showConnectView()
    this.resourceBrowser.findAgain(search, openedFolders.get(name))
  }

  private openFolder(name: string): void {
    const { resourceBrowser: browser, resourceTreePanel: trees } = this
    const path = openedFolders.get(name)
    this.folderName = name
    this.searchName = ''
    const isListed = path && (path.at(-1) as FolderRecord).connected !== false && !trees.isGone(path)
    if (isListed) browser.returnTo(path)
    else void trees.showAddressed()
  }

  /** Files go into the folder of the trees on which they are dropped, or from the list into the one that it shows. */
  private takeFiles(trees: DriveTreePanel, browser: ResourceBrowserView): void {
    const list = browser.middleContainerDOM!
    const goalAt = (element: Element) => {
      const goal = list.contains(element)
        ? trees.openFolder && { folder: trees.openFolder, row: list }
        : trees.goalAt(element)
      return takesItems(goal?.folder) ? goal : undefined
    }
    const send = (files: File[], { id }: FolderRecord) => void upload({ type: 'UPLOAD', folderId: id, files })
    this.untilDestroyed(acceptFiles<FolderRecord>(this.element!, goalAt, send))
  }

  /** Another window may have changed the drive. What is open for writing stays as it is. */
  private async catchUp(trees: DriveTreePanel, browser: ResourceBrowserView): Promise<void> {
    if (browser.promptableStack.length === 0) await Promise.all([trees.catchUp(), browser.resourceList.catchUp()])
  }

  private followTrees(trees: DriveTreePanel, browser: ResourceBrowserView): void {
    const { EVENTS } = trees
    trees.bind(EVENTS.TREE_SELECTION_CHANGED, this.proxy(this._onTreeSelectionChanged))
    trees.bind(EVENTS.TREE_SELECTION_RECLICK, ({ item }: { item: FolderRecord }) =>
      trees.currentTree?.selectItem(item.id, false, true),
    )
    trees.bind(EVENTS.ITEMS_DROPPED, ({ items, folder }: { items: Dragged[]; folder: FolderRecord }) =>
      browser.move(items, folder),
    )
    trees.bind(EVENTS.SHOW_MEMBERS, ({ item }: { item: FolderRecord }) => browser.showMembers(item))
    trees.bind(EVENTS.ADD_LINK, ({ item }: { item: Folder }) => browser.addLink(item))
  }

  private followBrowser(trees: DriveTreePanel, browser: ResourceBrowserView): void {
    const { EVENTS } = browser
    const followFolder = ({ item }: { item: ListedItem }) =>
      isOfKind(item.objectType, 'CATEGORY', 'SHAREDCATEGORY') && trees.refresh()
    browser.bind(EVENTS.FOLDER_OPENED, ({ path }: { path: Folder[] }) => {
      this.noteFolder(path)
      void trees.showPath(path.map(({ id }) => id))
    })
    for (const event of [EVENTS.ITEM_ADDED, EVENTS.LIST_ITEM_UPDATED, EVENTS.LIST_ITEM_DELETED])
      browser.bind(event, followFolder)
    browser.bind(EVENTS.FOLDER_MOVED, () => trees.refresh())
    browser.bind(EVENTS.SERVER_ERROR, this.proxy(this.errorHandler))
    browser.bind(EVENTS.SEARCH_STARTED, () => {
      trees.clearSelection()
      this.noteSearch()
    })
  }

  /** Without an account the list comes back. */
  private showConnectView(provider?: FolderRecord): void {
    const browser = this.resourceBrowser
    this.connectView?.destroy()
    this.connectView = undefined
    if (browser.element) browser.element.hidden = Boolean(provider)
    if (!provider) return
    const View = provider.sourceType === SOURCE_TYPES.USER_REPO ? UserRepoLoginView : ProviderConnectView
    const view = new View({ provider, onBack: () => browser.focusColumn(browser.COLUMNS.LEFT!) })
    for (const event of Object.values(view.EVENTS)) view.bind(event, this.proxy(this._onProviderConnected))
    this.connectView = view
    browser.focusColumn(browser.COLUMNS.MIDDLE!)
    void this.renderCenter(view)
  }
}

/** The search that the address names; empty for none. */
const searchIn = () => String(HashState.get(QUERY, true) ?? '')

/** None where that was made before the page was loaded, and can't be told from its name. */
function findSearch(): Search | undefined {
  const name = searchIn()
  try {
    return name.startsWith('~') ? { query: decodeURIComponent(name.slice(1)) } : openedSearches.get(name)
  } catch {
    return undefined
  }
}
