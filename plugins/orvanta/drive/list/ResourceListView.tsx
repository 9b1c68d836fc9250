import clsx from 'clsx'
import { runInAction } from 'mobx'
import type { KeyboardEvent, MouseEvent, ReactNode } from 'react'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure, NoResults } from '#ui-kit/elements/states/ListStates.tsx'
import type { ListItem, ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { PagedListView } from '#ui-kit/legacy/lists/PagedListView.tsx'
import { LARGEST_PAGE } from '#ui-kit/legacy/lists/paging.ts'
import { BUILDER_ROUTES, builderRouteOf, mayBuild } from '../builderRoutes.ts'
import { confirmSharedEdit } from '../details/questions.tsx'
import { plain } from '../plain.ts'
import { browse, isBuiltInFolder, type Listing } from '../services/browse.ts'
import { flattenTypes } from '../services/componentTypes.ts'
import type { Provider } from '../services/DriveResource.ts'
import { dragging } from './dragging.ts'
import { listOne, loadItemDetails } from './loadItemDetails.ts'
import { type ListedItem, prepareItem } from './prepareItem.ts'
import { ResourceRow } from './ResourceRow.tsx'
import { NEWEST_FIRST, type Sorting, SortMenu } from './SortMenu.tsx'
import { type Folder, type ListSettings, type LoadOptions, OWN_SOURCES, toListRequest } from './toListRequest.ts'

/** A row as the list holds it. */
export type Row = ListItem & ListedItem

/** The row that was selected as the drive was left, and how many rows had been read. */
let leftPlace: { id: string; count: number } | undefined

const { SEARCH_TYPES, FOLDER_OBJECT_TYPES, BUILDER_COMPONENT_TYPES, PREVIEW_COMPONENT_TYPES } = DRIVE_CONSTANTS

/** The items of a folder or of a search, page by page. A selected item is announced with its details. */
export class ResourceListView extends PagedListView implements ListSettings {
  static readonly INITIAL_ITEM_HEIGHTS = { DETAIL_LIST: 72, SIMPLE_LIST: 56 }

  declare categoryObjectId?: string
  declare sourceType?: string
  declare sharedCategoryId?: string
  declare provider?: Partial<Provider>
  declare contentFilters?: readonly string[]
  declare defaultContentFilters?: readonly string[]
  declare useContentFilters?: boolean
  declare includeLBA?: boolean
  declare includeNonLbaLesson?: boolean
  declare excludeProtected?: boolean
  declare excludeExternal?: boolean
  declare hideFolderInfo?: boolean
  declare includeSocial?: boolean
  declare loadDirectoryOnSelect?: boolean
  declare supportDrillDownOnSelectOnMobile?: boolean
  declare forceNavigation?: boolean
  /** Rows of other types than `selectableFilters` are dimmed. */
  declare disableUnsupportedTypes?: boolean
  declare selectableFilters?: readonly string[]
  /** Whether several rows that are chosen together may include this one. Without it, all may be. */
  declare canTick?: (item: ListedItem) => boolean
  /** The list has its own control for sorting. */
  declare showControl?: boolean
  /** Each row has a button that raises `SHOW_ITEM_MENU`. */
  declare hasRowMenu?: boolean
  declare dragDrop?: boolean
  declare sorting: Sorting
  /** Where the browser keeps the user's choice. */
  declare sortingKey?: string
  declare sortingDisabled: boolean
  /** The folder of wallpapers or of colours, while it is shown: they are chosen by their looks. */
  declare shownGrounds?: string
  declare failure?: unknown
  declare detailReads: NewestRead
  /** Settles when the newest selection has been announced. */
  declare announcing?: Promise<void>
  /** The row to which the user comes back. */
  declare returningTo?: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      SEARCH_COMPLETE: 'search:complete',
      CLEAR_SEARCH: 'search:clear',
      SERVER_ERROR: 'server:error',
      DRILL_DOWN_SELECTED: 'drilldown:selected',
      LIST_ITEM_REMOVED: 'list:item:removed',
      LIST_ITEM_UPDATED: 'list:item:updated',
      SHOW_ITEM_PREVIEW: 'item:preview',
      SHOW_ITEM_MENU: 'item:menu',
      ITEM_LOADING: 'item:loading',
    }
  }

  get INITIAL_ITEM_HEIGHTS() {
    return ResourceListView.INITIAL_ITEM_HEIGHTS
  }

  override get elementCls(): string {
    return 'ov-resource-list'
  }

  override init(options: object): void {
    this.detailReads = new NewestRead()
    const pagination = { type: this.PAGING.SCROLL, pageSize: 30 }
    super.init({
      pagination,
      listLabel: this.lang.drive.list.label,
      sortingDisabled: false,
      shownGrounds: undefined,
      ...options,
    })
    this.sorting = (this.sortingKey && LegacyStorageHelper.getValue(this.sortingKey)) || NEWEST_FIRST
    this.draggable ??= this.dragDrop
  }

  get loadOptions(): LoadOptions {
    return this.initialLoadOptions ?? {}
  }

  /** Leaves out what its owner can't use. */
  get isOfSomeTypes(): boolean {
    return flattenTypes(this.contentFilters).length > 0
  }

  get isSearching(): boolean {
    return this.loadOptions.type === SEARCH_TYPES.QUERY
  }

  override load(options: LoadOptions = {}): void {
    // The row that has the focus goes: the keyboard goes on from the top of the list.
    if (this.listDOM?.contains(document.activeElement)) this.listDOM.closest<HTMLElement>('[tabindex]')?.focus()
    this.detailReads.drop()
    super.load(options)
  }

  loadDirectory(folder: Folder): void {
    const { path: _, ...own } = plain(folder)
    this.load({ type: SEARCH_TYPES.BROWSE, folder: { type: own.objectType, ...own } })
  }

  /** Searches a whole source. */
  search(query: string, provider?: Partial<Provider>, filter?: LoadOptions['filter']): void {
    this.provider = provider
    this.load({ type: SEARCH_TYPES.QUERY, query, provider, filter })
  }

  reload(): void {
    this.load(this.loadOptions)
  }

  sortBy(sorting: Sorting): void {
    this.sorting = sorting
    if (this.sortingKey) LegacyStorageHelper.setValue(this.sortingKey, sorting)
    this.reload()
  }

  override _getSort(): Sorting {
    return this.sorting
  }

  override async fetchListData({ data }: ReadRequest): Promise<ListReply> {
    const { page = this.pagination.page ?? 1, pageSize = this.pagination.pageSize ?? 30 } = data
    const { itemId } = data as LoadOptions
    const { source, EVENTS } = this
    const { isSearch, folderId, words, sortingDisabled } = toListRequest(this, data as LoadOptions)
    this.shownGrounds = isBuiltInFolder(folderId) ? folderId : undefined
    this.sortingDisabled = sortingDisabled || !!itemId || !!this.shownGrounds
    try {
      const answer = itemId ? await listOne(itemId) : await this.browse(data as LoadOptions, page, pageSize)
      if (isSearch && source === this.source) {
        // The web doesn't say how much it has found.
        const count = answer.totalElements === undefined ? undefined : Number.parseInt(String(answer.totalElements), 10)
        this.trigger(EVENTS.SEARCH_COMPLETE, { query: words, count })
      }
      const { data: rows, totalElements } = this._processListNode(answer)
      // The web doesn't know its last page, and some search servers begin again behind it.
      const isUncounted = answer.totalElements === undefined
      const repeats = isUncounted && page > 1 && rows.length > 0 && rows.every(({ id }) => this.findItemById(id))
      // Outside sources choose their own page size, and only tell whether more follows.
      const read = page * pageSize
      return {
        data: rows,
        totalElements:
          answer.hasNextPage && !repeats ? Math.max(totalElements, read + 1) : Math.min(totalElements, read),
      }
    } catch (error) {
      if (source === this.source) {
        this.failure = error
        if (!isSearch) this.trigger(EVENTS.SERVER_ERROR, { error })
      }
      throw error
    }
  }

  /** Another window may have changed what the list shows. Selection and place stay. */
  async catchUp(): Promise<void> {
    const { source, loadOptions } = this
    const isOwn = OWN_SOURCES.includes(toListRequest(this, loadOptions).sourceType)
    if (!isOwn || loadOptions.itemId || !source.reads || source.isLoading || source.hasFailed) return
    const pageSize = Math.max((source.page || 1) * (source.pageSize ?? 1), source.items.length)
    const answer = await this.browse(loadOptions, 1, pageSize).catch(() => undefined)
    if (!answer || source !== this.source || source.isLoading || this.isDestroyed) return
    const { data, totalElements } = this._processListNode(answer)
    const before = this.getAllSelected() as Row[]
    const rows = data.map((fresh) => {
      const held = this.findItemById(fresh.id) as Row | undefined
      return held && looksSame(held, fresh) ? held : source.adopt(fresh)
    })
    runInAction(() => {
      source.replace(rows)
      source.totalElements = totalElements
    })
    this.toggleEmptyList(!rows.length)
    if (before.some(({ id }) => !this.findItemById(id))) this.clearSelection()
    else if (before.some((row) => !rows.includes(row))) this.refreshSelection()
  }

  /** The list says by itself why a page is missing. */
  override async readPage(page: number, options?: object): Promise<void> {
    const { source } = this
    const { pageSize = LARGEST_PAGE } = source
    const pages = page === 1 ? Math.ceil(this.takeLeftPlace() / pageSize) : 0
    const reading = pages > 1 ? source.read(pages, { page: 1, pageSize: pages * pageSize }) : source.read(page, options)
    await reading.catch(() => {})
  }

  override _onFetchComplete(): void {
    super._onFetchComplete()
    const { returningTo: id, loadOptions } = this
    if (loadOptions.itemId) this.selectItem(this.firstItem())
    this.returningTo = undefined
    if (id) this.findNode({ id })?.scrollIntoView({ block: 'center' })
  }

  override destroy(): void {
    const id = [...this.selectedIds].at(-1)
    if (this.getSelectionStateIdentifier()) leftPlace = id ? { id, count: this.source.items.length } : undefined
    super.destroy()
  }

  /** How many rows it takes for whoever comes back from a lesson to find it again, however far down it stands. */
  private takeLeftPlace(): number {
    if (!leftPlace || leftPlace.id !== String(this.readSelection())) return 0
    const { count } = leftPlace
    this.returningTo = leftPlace.id
    leftPlace = undefined
    return count
  }

  _processListNode({ data, totalElements = data.length }: Listing): { data: ListedItem[]; totalElements: number } {
    return { data: data.map((item) => this._processNode(item)), totalElements: Number(totalElements) }
  }

  _processNode(item: ListedItem): ListedItem {
    const isPublisherRepo = this.provider?.sourceType === SOURCE_TYPES.PUBLISHER_REPO
    const prepared = prepareItem(item, {
      hideFolderInfo: this.hideFolderInfo,
      isPublisherRepo,
      isEnabled: this._isItemEnabled(item),
    })
    // The school counts also what this list doesn't show.
    if (this.isOfSomeTypes) prepared.itemCount = undefined
    return prepared
  }

  _isItemEnabled({ objectType }: ListedItem): boolean {
    const allowed = flattenTypes(this.selectableFilters)
    return !this.disableUnsupportedTypes || !allowed.length || [...allowed, ...FOLDER_OBJECT_TYPES].includes(objectType)
  }

  override selectItem(itemOrId?: ListItem | string, isProgrammatic = true): void {
    const item = (typeof itemOrId === 'string' ? this.findItemById(itemOrId) : itemOrId) as Row | undefined
    const isSmallTouch = Environment.supportsTouch && this.pageResolution !== this.RESOLUTIONS.LARGE
    const drills = this.supportDrillDownOnSelectOnMobile && !this.forceNavigation && !isProgrammatic && isSmallTouch
    if (drills && item?.isFolder && this.selectedIds.size === 1) this._nodeConfigurationSelect(item)
    else super.selectItem(item, isProgrammatic)
  }

  override _onItemSelect(item?: ListItem, isProgrammatic = false, items = this.getAllSelected()): void {
    // A click that takes a row out of the selection leaves the others.
    const row = (item && items.length > 0 && !items.includes(item) ? items.at(-1) : item) as Row | undefined
    this.detailReads.drop()
    const announce = () => super._onItemSelect(row, isProgrammatic, items)
    const opens = this.loadDirectoryOnSelect && !isProgrammatic && isPlainFolder(row)
    if (!row || items.length > 1 || opens || !needsDetails(row)) {
      announce()
      const isShown = this.loadOptions.folder?.id === row?.id
      if (row && opens && !isShown) this.loadDirectory(row)
      return
    }
    this.trigger(this.EVENTS.ITEM_LOADING, { item: row })
    this.announcing = this.detailReads
      .run(() => this._fetchItemDetail(row, this.includeSocial).catch((error) => markFailed(row, error)))
      .then((isNewest) => isNewest && announce())
  }

  /** Completes an item with its stored entry, its path and its author. */
  async _fetchItemDetail<Item extends ListedItem>(item: Item, includeSocial?: boolean): Promise<Item> {
    return assign(item, await loadItemDetails(plain(item), includeSocial))
  }

  /** Opens an item: in its builder, as a preview, or as a folder. */
  itemLauncher({ data: item }: { data: Row }): void {
    const isIn = (groups: readonly (readonly string[])[]) => groups.flat().includes(item.objectType)
    const isHeld = item.sourceType === SOURCE_TYPES.USER_DRIVE || item.sourceType === SOURCE_TYPES.MICRO_COMMUNITY
    const isOpen = isHeld && !item.protectedObject && mayBuild(item.objectType)
    const route = isOpen && isIn(BUILDER_COMPONENT_TYPES) && builderRouteOf(item)
    if (route) void confirmSharedEdit(item, { justOpening: true }).then((isSure) => isSure && AppRouter.navigate(route))
    else if (isIn(PREVIEW_COMPONENT_TYPES)) this.showPreview(item)
    else if (item.isFolder || isPlainFolder(item)) this._nodeConfigurationSelect(item)
  }

  _routeTo(objectType: string): string {
    return BUILDER_ROUTES[objectType] ?? ''
  }

  showPreview(item: Row): void {
    void Promise.resolve(this.announcing).then(() => this.trigger(this.EVENTS.SHOW_ITEM_PREVIEW, { item: plain(item) }))
  }

  /** Drills into a folder. */
  override _nodeConfigurationSelect(item: ListItem): void {
    const folder = plain(item)
    this.loadDirectory(folder)
    this.trigger(this.EVENTS.DRILL_DOWN_SELECTED, { item: folder })
  }

  override removeItem(idOrItem: string | { id: string }): void {
    const item = plain(this.findItemById(typeof idOrItem === 'string' ? idOrItem : idOrItem.id))
    super.removeItem(idOrItem)
    if (item) this.trigger(this.EVENTS.LIST_ITEM_REMOVED, { item })
  }

  /** Takes over changed fields, and what the row shows of them. */
  override updateItem(record: { id: string }): void {
    const row = this.findItemById(record.id) as Row | undefined
    if (!row) return
    assign(row, this._processNode({ ...plain(row), ...plain(record) }))
    this.trigger(this.EVENTS.LIST_ITEM_UPDATED, { item: plain(row) })
  }

  /** Has the details of all other rows read afresh once they are selected. */
  forgetOthers(id: string): void {
    for (const row of this.source.items as Row[]) if (row.id !== id) row.driveEntry = undefined
  }

  /** Announces the selection again, with its details read afresh. */
  refreshSelection(): void {
    const selected = this.getAllSelected() as Row[]
    for (const row of selected) row.driveEntry = undefined
    this._onItemSelect(selected.at(-1), true)
  }

  clearSelection(): void {
    this.updateSelectedItems([])
    this._onItemSelect(undefined, true)
  }

  /** Leaves the others selected. */
  unselect(id: string): void {
    const item = this.findItemById(id) as Row | undefined
    if (item && this.isSelected(item)) this.toggle(item)
  }

  protected override takeUp(item: ListItem): Row[] {
    const rows = (this.isSelected(item) ? this.getAllSelected() : [item]) as Row[]
    if (!rows.every((row) => this.canDrag(row))) return []
    dragging.items = rows
    return rows
  }

  canDrag(item: Row): boolean {
    return !item.isFolder
  }

  override _onListDomClick(event: MouseEvent): void {
    const target = event.target as Element
    const item = this.findItem(target) as Row | undefined
    const hasKeys = event.shiftKey || event.ctrlKey || event.metaKey
    if (!item) return
    if (target.closest('.ov-resource-row__menu')) void this.showMenu(item, target)
    else if (this.selectable === 'multiple' && target.closest('.ov-resource-row__tick')) this.toggle(item)
    else if (item.isFolder && !this.forceNavigation && !hasKeys && target.closest('.mod-opens'))
      this._nodeConfigurationSelect(item)
    else super._onListDomClick(event)
  }

  override _onListDomDoubleClick({ target }: MouseEvent): void {
    const item = this.findItem(target as Element) as Row | undefined
    const isOnButton = (target as Element).closest('.ov-resource-row__menu, .ov-resource-row__tick')
    if (item && !isOnButton && this.isSelected(item)) this.itemLauncher({ data: item })
  }

  override _listTemplate(item: ListItem): ReactNode {
    const row = item as Row
    const { tree, list } = this.lang.drive
    // The keyboard reaches both by the row itself.
    return (
      <>
        {this.selectable === 'multiple' && !this.showSelectedCheckBox && (
          <span
            className={clsx('ov-resource-row__tick p-icon-check', this.canTick?.(row) === false && 'mod-absent')}
            title={stringFormat(list.choose, row.name)}
            aria-hidden
          />
        )}
        <ResourceRow item={row} showsFolder={this.isSearching} />
        {this.hasRowMenu && (
          <span
            className="ov-resource-row__menu p-icon-ellipsis-v"
            title={stringFormat(tree.menuLbl, row.name)}
            aria-hidden
          />
        )}
      </>
    )
  }

  override _getEmptyContentTemplate(): ReactNode {
    const { list, search } = this.lang.drive
    if (this.isSearching) return <NoResults onClear={() => this.trigger(this.EVENTS.CLEAR_SEARCH)} />
    if (DRIVE_CONSTANTS.WEB_PROVIDERS.includes(this.loadOptions.folder?.sourceType ?? '')) {
      return <EmptyState wrapperCls="p-icon-search" title={search.label} description={search.typeWords} />
    }
    const [title, description] = this.isOfSomeTypes
      ? [list.nothingToChoose, list.nothingToChooseHint]
      : [list.emptyTitle, list.emptyDescription]
    return <EmptyState wrapperCls="p-icon-folder-open" title={title} description={description} />
  }

  /** The control for sorting, for the list itself or a bar above it. */
  renderSortMenu(): ReactNode {
    return !this.sortingDisabled && <SortMenu sorting={this.sorting} onChange={this.proxy(this.sortBy)} />
  }

  override _tplContent(): ReactNode {
    const { hasFailed, items, page, isLoading, totalElements } = this.source
    const left = totalElements - items.length
    const retry = () => (items.length ? void this.readPage(page + 1) : this.reload())
    return (
      <>
        {this.showControl && this.renderSortMenu()}
        <div
          className={clsx(
            'ov-resource-list__rows',
            this.sorting.field === 'name' && 'mod-by-name',
            this.shownGrounds && ['mod-tiles', this.shownGrounds === 'COLOR' && 'mod-colors'],
          )}
          tabIndex={-1}
          hidden={hasFailed && !items.length}
          onKeyDownCapture={this.proxy(this.handleKey)}
        >
          {this._constructList()}
          {isLoading && !items.length && <div className="ov-resource-list__skeleton ov-skeleton" />}
        </div>
        {left > 0 && <p className="ov-resource-list__left">{stringFormat(this.lang.drive.uploader.andMore, left)}</p>}
        {hasFailed && <ListFailure failure={this.failure} onRetry={retry} />}
      </>
    )
  }

  private browse(options: LoadOptions, pageNumber: number, pageSize: number): Promise<Listing> {
    const { folderId, repoId, sourceType, filter, words, sharedCategoryId } = toListRequest(this, options)
    const paging = { pageSize, pageNumber }
    const provider = plain(this.provider) as Provider | undefined
    return browse(folderId, repoId, sourceType, filter, this._getSort(), paging, words, sharedCategoryId, provider)
  }

  /** Enter opens the selected row; Space with Ctrl or Shift adds a row to the selection. */
  private handleKey(event: KeyboardEvent): void {
    const item = this.findItem(event.target as Element) as Row | undefined
    // The list itself has the focus after a folder's row, which has gone with its opening.
    const enters = event.key === 'ArrowDown' && event.target === event.currentTarget
    const adds =
      event.key === ' ' && (event.ctrlKey || event.metaKey || event.shiftKey) && this.selectable === 'multiple'
    if (!enters && (!item || !(adds || (event.key === 'Enter' && this.isSelected(item))))) return
    event.preventDefault()
    event.stopPropagation()
    if (!item) event.currentTarget.querySelector<HTMLElement>('[role="option"]')?.focus()
    else if (adds) this.toggle(item)
    else this.itemLauncher({ data: item })
  }

  private toggle(item: Row): void {
    if (this.canTick?.(item) === false) return
    const others = this.getAllSelected().filter((selected) => selected !== item)
    const selection = this.isSelected(item) ? others : [...others, item]
    runInAction(() => this.updateSelectedItems(selection))
    // Not as the user's choice of one row, which would leave the list on a small screen.
    this._onItemSelect(selection.at(-1), true)
  }

  private async showMenu(item: Row, anchor: Element): Promise<void> {
    if (!this.isSelected(item)) this.updateSelectedItems([item])
    // Not as the choice of this row, whose details would cover the menu's place on a phone.
    this._onItemSelect(item, true)
    await this.announcing
    if (this.isSelected(item)) this.trigger(this.EVENTS.SHOW_ITEM_MENU, { item, anchor })
  }
}

const isPlainFolder = (item?: ListedItem) =>
  !!item && ['CATEGORY', 'MICRO_COMMUNITY', ''].includes(item.objectType ?? '')

function needsDetails({ id, objectType, sourceType, driveEntry }: ListedItem): boolean {
  // Colleagues change what lies in a shared folder.
  if (driveEntry && !driveEntry.error && sourceType !== SOURCE_TYPES.MICRO_COMMUNITY) return false
  return id !== '_tmp' && !isBuiltInFolder(id) && !isBuiltInFolder(objectType) && OWN_SOURCES.includes(sourceType)
}

/** Whatever else of an item is changed moves its date. */
function looksSame(held: ListedItem, fresh: ListedItem): boolean {
  const shown = ['name', 'lastUpdatedOn', 'itemCount', 'publishStatusMsg', 'protectedIcon'] as const
  return shown.every((field) => Reflect.get(held, field) === Reflect.get(fresh, field))
}

function markFailed(item: ListedItem, error: unknown): void {
  assign(item, { driveEntry: { error: true, errorKeys: errorKeysOf(error) } })
}

function assign<Item extends ListedItem>(item: Item, fields: Partial<ListedItem>): Item {
  const { set } = item as Partial<ListItem>
  for (const [field, value] of Object.entries(fields)) {
    if (set) set.call(item, field, value)
    else Object.assign(item, { [field]: value })
  }
  return item
}
