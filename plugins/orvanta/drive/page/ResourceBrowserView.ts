import type { MouseEvent } from 'react'
import { clearErrors } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { sanitizeResource } from '../services/sanitizeResource.ts'
import { type Arrival, arrivals } from '../uploads/arrivals.ts'
import './drive-page.css'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { ModuleLayout } from '#ui-kit/legacy/layouts/ModuleLayout.tsx'
import type { Destination } from '../choosers/FolderChooser.tsx'
import { moveItems } from '../choosers/MovePanel.ts'
import type { Subject } from '../details/actionHandlers.tsx'
import { DriveItemForm, NEW_ITEM_ID } from '../details/DriveItemForm.tsx'
import { ItemDetailsDialog } from '../details/ItemDetailsDialog.tsx'
import { MicroCommunityShareForm } from '../details/MicroCommunityShareForm.tsx'
import { mayMove } from '../details/questions.tsx'
import { ResourceDetailPanel } from '../details/ResourceDetailPanel.tsx'
import { acceptDrops, type Dragged } from '../list/dragging.ts'
import { loadItemDetails } from '../list/loadItemDetails.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { ResourceListView, type Row } from '../list/ResourceListView.tsx'
import { type Folder, inSource } from '../list/toListRequest.ts'
import { plain } from '../plain.ts'
import { AdvancedSearchPanel } from '../search/AdvancedSearchPanel.tsx'
import { ResourceSearchBar } from '../search/ResourceSearchBar.tsx'
import { fullPath, type Source } from '../search/sources.ts'
import type { DriveFilter, PathElement } from '../services/DriveResource.ts'
import { SCHOOL_SOURCES } from '../services/fetchResourceDetail.ts'

export interface Search {
  query: string
  /** Else the user's own drive. */
  provider?: Source
  filter?: DriveFilter
}

/** A search bar, the list and the details of its selection. It keeps the three in step, and tells its page of all changes. */
export class ResourceBrowserView extends ModuleLayout {
  /** A search to begin with. */
  declare advanceFilter?: DriveFilter
  /** Or its words, which look through the first source. */
  declare initialQuery?: string
  declare initialIgnoreProviderLoad?: boolean
  declare contentFilters?: string[]
  declare providerFilters?: string[]
  declare includeSocial?: boolean
  declare initialItemHeight?: number
  declare resourceSearch: ResourceSearchBar
  declare resourceList: ResourceListView
  declare resourceDetail: ResourceDetailPanel
  /** The way to the folder on show, or to the one that was left for a search. */
  declare path: Folder[]
  /** Settles when all three parts stand in the page. */
  declare ready: Promise<unknown>

  override get EVENTS() {
    return {
      ...super.EVENTS,
      SERVER_ERROR: 'server:error',
      /** The user has gone to a folder by the view's own controls. */
      FOLDER_OPENED: 'folder:opened',
      SEARCH_STARTED: 'search:started',
      LIST_ITEM_DELETED: 'list:item:deleted',
      LIST_ITEM_UPDATED: 'list:item:updated',
      ITEM_ADDED: 'item:added',
      FOLDER_MOVED: 'folder:moved',
    }
  }

  override get elementCls(): string {
    return 'ov-module-layout ov-resource-browser'
  }

  override init(options: object): void {
    super.init({ hideRightColumn: true, ...options })
    this.path = []
  }

  override afterRender(): void {
    super.afterRender()
    const { contentFilters, includeSocial, initialItemHeight } = this
    this.resourceList = this._createResourceList({ contentFilters, includeSocial, initialItemHeight })
    this.resourceSearch = this._createSearch()
    this.resourceDetail = this._createResourceDetail()
    this.ready = Promise.all([
      this.renderCenter(this.resourceSearch),
      this.renderCenter(this.resourceList),
      this.renderRight(this.resourceDetail, true),
    ])
    const list = this.resourceList
    const targetOf = (element: Element) => {
      const folder = list.findItem(element) as Row | undefined
      const takes =
        folder?.rights?.edit && (folder.objectType === 'CATEGORY' || folder.objectType === 'MICRO_COMMUNITY')
      return takes ? { folder, row: list.findNode(folder)! } : undefined
    }
    this.untilDestroyed(
      acceptDrops(this.middleContainerDOM!, { targetOf, onDrop: (items, folder) => this.move(items, folder) }),
    )
    arrivals.subscribe(this.proxy(this.showArrival))
    this.untilDestroyed(() => arrivals.unsubscribe(this.proxy(this.showArrival)))
  }

  _createResourceList(settings: object): ResourceListView {
    const list = new ResourceListView({
      ...settings,
      selectable: 'multiple',
      SELECTION_STATE: 'list-s',
      draggable: true,
      canDrag: ({ rights, isLink, objectType }: Row) => !!rights?.move && !isLink && objectType !== 'MICRO_COMMUNITY',
      hasRowMenu: true,
      supportDrillDownOnSelectOnMobile: true,
      sortingKey: 'drive.sorting',
    })
    this.registerEvents(list)
    return list
  }

  registerEvents(list: ResourceListView): void {
    const { EVENTS } = list
    list.bind(EVENTS.LIST_SELECTION_CHANGED, this.proxy(this._onItemSelected))
    list.bind(EVENTS.DRILL_DOWN_SELECTED, this.proxy(this._onDrillDown))
    list.bind(EVENTS.SHOW_ITEM_PREVIEW, this.proxy(this._onShowPreview))
    list.bind(EVENTS.SHOW_ITEM_MENU, this.proxy(this._onShowMenu))
    list.bind(EVENTS.CLEAR_SEARCH, this.proxy(this._onSearchDidClear))
    list.bind(EVENTS.ITEM_LOADING, () => this.resourceDetail.showLoading())
    list.bind(EVENTS.SEARCH_COMPLETE, ({ query, count }: { query: string; count: number }) =>
      this.resourceSearch.showResult(query, count),
    )
    this.bubble(EVENTS.SERVER_ERROR, list, this.EVENTS.SERVER_ERROR)
    this.bubble(EVENTS.LIST_ITEM_REMOVED, list, this.EVENTS.LIST_ITEM_DELETED)
    this.bubble(EVENTS.LIST_ITEM_UPDATED, list, this.EVENTS.LIST_ITEM_UPDATED)
  }

  _createSearch(): ResourceSearchBar {
    const search = new ResourceSearchBar({
      list: this.resourceList,
      initialIgnoreProviderLoad: !this.advanceFilter && !this.initialQuery && this.initialIgnoreProviderLoad,
      searchKeyword: this.initialQuery ?? '',
      providerFilters: this.providerFilters,
    })
    const { EVENTS } = search
    search.bind(EVENTS.QUERY_CHANGED, this.proxy(this._onQueryChanged))
    search.bind(EVENTS.CRUMB_NAVIGATE, ({ data }: { data: Folder }) => this.navigate(data.path ?? []))
    search.bind(EVENTS.SEARCH_RESET, this.proxy(this._onSearchDidClear))
    search.bind(EVENTS.PROVIDER_SELECTION_CHANGED, this.proxy(this._onSearchProviderChanged))
    search.bind(EVENTS.SHOW_ADVANCED_SEARCH, this.proxy(this._onAdvancedSearchShow))
    return search
  }

  _createResourceDetail(): ResourceDetailPanel {
    const detail = new ResourceDetailPanel()
    const { EVENTS } = detail
    const change = (items: Partial<ListedItem>[], changes: object = {}) => {
      for (const item of items) this.resourceList.updateItem({ ...item, ...changes, id: item.id ?? '' })
    }
    detail.bind(EVENTS.ITEM_ADDED, this.proxy(this._onResourceAdded))
    detail.bind(EVENTS.ITEM_UPDATED, this.proxy(this._onResourceUpdated))
    detail.bind(EVENTS.ITEM_DELETED, ({ item, items }: Subject & { item: Subject }) => this.removeRows(items ?? [item]))
    detail.bind(EVENTS.ITEM_MOVED, ({ items, folder }: { items: ListedItem[]; folder: Destination }) =>
      this._onResourceMoved(items, folder),
    )
    detail.bind(EVENTS.ITEM_OPENED, ({ item }: { item: Row }) => this.resourceList._nodeConfigurationSelect(item))
    detail.bind(EVENTS.SHOW_ITEM_PREVIEW, this.proxy(this._onShowPreview))
    detail.bind(EVENTS.BULK_EDIT_PROPERTIES, ({ items }: { items: ListedItem[] }) =>
      change(items, { driveEntry: undefined }),
    )
    detail.bind(EVENTS.TOGGLE_FEATURED, ({ item, featured }: { item: Subject; featured: boolean }) =>
      change(item.items ?? [item], { featured }),
    )
    detail.bind(EVENTS.TOGGLE_PROTECT, ({ item, protectedState }: { item: Subject; protectedState: boolean }) =>
      change([item], { protectedItem: protectedState, protectedObject: protectedState }),
    )
    detail.bind(EVENTS.PATH_NAVIGATE, ({ path }: { path: PathElement[] }) => this.navigate(this.wayTo(path)))
    return detail
  }

  /** Shows a folder with its `path`. With `sync` the list shows it already, and only the crumbs are brought up to date. */
  loadDirectory(folder: Folder, sync = false): void {
    if (!this.view) return
    const path = folder.path ?? [folder]
    if (sync) {
      const place = this.path.findIndex(({ id }) => id === folder.id)
      // Packs and courses open below the last folder that a tree knows.
      const below = place < 0 ? [] : this.path.slice(place + 1)
      this.setBreadCrumb([...path, ...below])
      return
    }
    this.enter(path)
    this.resourceList.loadDirectory(inSource(path[0] ?? folder, folder))
  }

  /** Shows a folder that was left. */
  returnTo(path: Folder[]): void {
    this.path = []
    this.navigate(path)
  }

  /** The one whose results are on show. */
  get currentSearch(): Search {
    const { provider, result, isAdvancedSearch } = this.resourceSearch
    const filter = isAdvancedSearch ? this.resourceList.loadOptions.filter : undefined
    return { query: result?.query ?? '', provider, filter }
  }

  /** Shows the results of a search again that was made from a folder. */
  findAgain({ query, provider, filter }: Search, path: Folder[] = []): void {
    const search = this.resourceSearch
    const own = search.providers.find(({ sourceType }) => sourceType === SOURCE_TYPES.USER_DRIVE)
    this.path = path
    search.provider = provider ?? own ?? search.provider
    search.searchKeyword = query
    this.search(query, search.provider, filter)
  }

  setBreadCrumb(path: Folder[]): void {
    this.path = path
    this.resourceSearch.setBreadcrumb(path)
  }

  /** Shows one item by itself, as a link in a mail asks for it. */
  showItem(itemId: string): void {
    this.resourceSearch.reset()
    this.path = []
    this.resourceSearch.setBreadcrumb([{ id: itemId, text: this.lang.drive.list.sharedWithYou }])
    this.resourceList.load({ itemId })
  }

  /** Reads the list again, as something in it has changed elsewhere. */
  refresh(): void {
    this.resourceList.reload()
    this.hideDetails()
  }

  addLink(folder: Folder): void {
    const item = {
      id: NEW_ITEM_ID,
      objectType: 'URL',
      sourceType: folder.sourceType,
      parentCategoryObjectId: folder.id,
    }
    const form = new DriveItemForm({ item })
    this.resourceDetail.listenTo(form)
    this.focusColumn(this.COLUMNS.MIDDLE!)
    void this.prompt(form)
  }

  /** Moves dragged items, or a dragged folder of a tree. */
  async move(items: Dragged[], folder: Destination): Promise<void> {
    const isSure = await mayMove(items, folder, { dragged: true })
    if (isSure && (await moveItems(items, folder))) this._onResourceMoved(items, folder)
  }

  /** Where the details have taken the trees' place, the way back leaves the selection. */
  override _columnNavigationClick(event: MouseEvent): void {
    if (this.pageResolution === this.RESOLUTIONS.SMALL) super._columnNavigationClick(event)
    else this.resourceList.clearSelection()
  }

  /** Lets the maker of a shared folder choose its members, and shows them to the others. */
  async showMembers(folder: { id: string; name: string }): Promise<void> {
    try {
      const sourceType = SOURCE_TYPES.MICRO_COMMUNITY
      const start = { ...folder, objectType: 'MICRO_COMMUNITY', componentType: 'SHAREDCATEGORY', sourceType }
      const item = { ...start, ...(await loadItemDetails(start)) }
      if (!item.rights?.share) return this._onShowPreview({ item })
      const form = new MicroCommunityShareForm({ item })
      this.resourceDetail.listenTo(form)
      await this.prompt(form)
    } catch (error) {
      showRefusal(error, this.lang.drive.list.deniedDescription)
    }
  }

  _onItemSelected({ item, items, userSelect }: { item: ListedItem; items: ListedItem[]; userSelect?: boolean }): void {
    if (!item.id || items.length === 0) {
      this.hideDetails()
      return
    }
    this.hideRightColumn = false
    if (userSelect || this.pageResolution !== this.RESOLUTIONS.SMALL) this.openDetailPanel()
    this.resourceDetail.loadResource(items.length > 1 ? items : item, true)
    // What a link has shown by itself may lie in a folder of the reader's.
    const above = item.drivePath ?? []
    if (this.resourceList.loadOptions.itemId && above.length > 0)
      this.resourceSearch.setBreadcrumb(fullPath(above, item))
  }

  _onShowMenu({ anchor }: { anchor: Element }): void {
    // What an entry opens, such as a form, stands in the details, which may not be in view yet.
    void this.resourceDetail.showMenu(anchor, () => this.openDetailPanel())
  }

  _onDrillDown({ item }: { item: ListedItem }): void {
    // What a search has found lies anywhere, and so does a reader's own folder that a link has shown.
    const isFound = this.resourceSearch.result || (this.path.length === 0 && item.owner)
    const path = isFound ? this.wayTo(item.drivePath ?? [], item) : [...this.path, item]
    this.trigger(this.EVENTS.FOLDER_OPENED, { path })
    this.enter(path)
  }

  _onShowPreview({ item }: { item: ListedItem }): void {
    const dialog = new ItemDetailsDialog({ item })
    const forget = this.untilDestroyed(() => dialog.destroy())
    dialog.one(dialog.EVENTS.DISPOSE, () => {
      forget()
      dialog.destroy()
    })
    void dialog.render()
  }

  _onQueryChanged({ value, provider }: { value: string; provider?: Source }): void {
    clearErrors()
    // Words that are typed here look through all: a filter from before would hide files, and hardly be noticed.
    if (value) this.search(value, provider)
    else if (this.resourceList.isSearching) this._onSearchDidClear()
  }

  _onSearchDidClear(): void {
    const { provider } = this.resourceSearch
    this.navigate(this.path.length > 0 || !provider ? this.path : [provider])
  }

  _onSearchProviderChanged({ provider }: { provider: Source }): void {
    const { searchKeyword } = this.resourceSearch
    const filter = plain(this.advanceFilter)
    this.advanceFilter = undefined
    if (filter) this._runAdvancedSearch({ filter: { ...filter, drive: provider } })
    else if (searchKeyword.trim()) {
      this.path = [provider]
      this.search(searchKeyword.trim(), provider)
    } else this.navigate([provider])
  }

  _onAdvancedSearchShow(): void {
    const { searchKeyword: query, provider, isAdvancedSearch } = this.resourceSearch
    const prefilter = isAdvancedSearch ? this.resourceList.loadOptions.filter : undefined
    const panel = new AdvancedSearchPanel({ query, provider, prefilter, clearPreviousFilter: !isAdvancedSearch })
    panel.bind(panel.EVENTS.START_ADVANCED_SEARCH, this.proxy(this._runAdvancedSearch))
    void this.prompt(panel)
  }

  _runAdvancedSearch({ filter, query = '' }: { filter: DriveFilter; query?: string }): void {
    const search = this.resourceSearch
    search.provider = search.providers.find(({ id }) => id === filter.drive?.id) ?? search.provider
    search.searchKeyword = query
    this.search(query, search.provider, { ...filter, drive: search.provider })
  }

  _onResourceAdded({ item, tmpItem, unselected }: Record<string, ListedItem> & { item: ListedItem }): void {
    const list = this.resourceList
    if (unselected) list.unselect(unselected.id)
    for (const companion of item.beside ?? []) this.showArrival({ item: companion, isAwaited: false })
    if (tmpItem) list.removeItem(tmpItem.id)
    const isHere = !list.isSearching && item.categoryId === this.path.at(-1)?.id
    if (isHere || tmpItem) list.addItem(list._processNode({ ...item }), 0, !tmpItem)
    else if (item.categoryId) this.countMore(item.categoryId, 1)
    this.trigger(this.EVENTS.ITEM_ADDED, { item })
  }

  _onResourceUpdated({ item }: { item: ListedItem }): void {
    const isUnlisted =
      item.sourceType === 'user_community' &&
      this.resourceList.findItemById(item.id)?.get('sharedStatus') !== item.sharedStatus
    if (isUnlisted) this.refresh()
    else this.resourceList.updateItem(item)
    // Its readers may open what it holds and links to, wherever that lies.
    if (item.isFolder) this.resourceList.forgetOthers(item.id)
  }

  /** The list stays where it was scrolled to. */
  _onResourceMoved(items: { id: string }[], folder: Destination): void {
    if (this.resourceList.isSearching || folder.id === this.path.at(-1)?.id) this.refresh()
    else this.removeRows(items)
    this.countMore(folder.id, items.length)
    this.trigger(this.EVENTS.FOLDER_MOVED, { items })
  }

  override destroy(): void {
    this._destroyProperty(this.resourceSearch, this.resourceList, this.resourceDetail)
    super.destroy()
  }

  /** What an upload has brought joins its folder's list, and is selected for whoever still waits for it. */
  private showArrival({ item: raw, isAwaited }: Arrival): void {
    const list = this.resourceList
    const item = sanitizeResource(raw, undefined, this.path[0]?.sourceType)
    if (list.findItemById(item.id)) {
      list.updateItem(item)
      return
    }
    this._onResourceAdded({ item })
    if (isAwaited && list.findItemById(item.id)) list.selectItem(item.id)
  }

  private search(query: string, provider?: Source, filter?: DriveFilter): void {
    this.resourceSearch.isAdvancedSearch = Boolean(filter)
    this.resourceSearch.showResult(query)
    this.resourceList.search(query, provider, filter)
    this.trigger(this.EVENTS.SEARCH_STARTED)
    this.hideDetails()
  }

  private navigate(path: Folder[]): void {
    this.trigger(this.EVENTS.FOLDER_OPENED, { path })
    this.loadDirectory({ ...path.at(-1), path })
  }

  private enter(path: Folder[]): void {
    this.advanceFilter = undefined
    this.resourceSearch.reset({ path })
    this.setBreadCrumb(path)
    this.hideDetails()
  }

  private wayTo(above: PathElement[], item?: Folder): Folder[] {
    const { provider } = this.resourceSearch
    if (!provider || SCHOOL_SOURCES.includes(provider.sourceType)) return fullPath(above, item)
    return [
      provider,
      ...above.slice(1).map((step) => ({ ...step, sourceType: provider.sourceType })),
      ...(item ? [item] : []),
    ]
  }

  /** What has come into a folder of the list shows in its row. */
  private countMore(folderId: string, count: number): void {
    const folder = this.resourceList.findItemById(folderId)
    if (!folder) return
    const itemCount = Number(folder.get('itemCount') ?? 0) + count
    this.resourceList.updateItem({ ...plain(folder), id: folderId, itemCount } as ListedItem)
  }

  private removeRows(items: { id: string }[]): void {
    for (const { id } of items) this.resourceList.removeItem(id)
    const { provider, path } = this.resourceSearch
    // Where a link has led to it alone, its folder follows.
    if (this.resourceList.loadOptions.itemId && provider)
      this.navigate(path.length > 1 ? path.slice(0, -1) : [provider])
    // What a search lists may have lain in a deleted folder.
    else if (this.resourceList.isSearching) this.refresh()
    else this.resourceList.clearSelection()
  }

  private hideDetails(): void {
    this.hideRightColumn = true
    this.focusColumn(this.COLUMNS.MIDDLE!)
  }
}
