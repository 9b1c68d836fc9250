import { observable, runInAction } from 'mobx'
import type { MouseEvent, ReactNode } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { heightBelow, NEAR_END } from '../../elements/lists/nearEnd.ts'
import { Pagination } from '../../elements/lists/Pagination.tsx'
import { EmptyContainer } from '../../elements/states/EmptyContainer.tsx'
import { bind } from '../binders/binders.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import { dragRows } from './dragRows.ts'
import { ListRows } from './ListRows.tsx'
import { type ListItem, type ListReply, ListSource, type ReadRequest, type Sort } from './ListSource.ts'
import { PagingButton } from './PagingButton.tsx'
import { pageLocally } from './pageLocally.ts'
import { changePaging, LARGEST_PAGE, measurePage, PAGE_SIZES, PAGING, type Paging, type PagingType } from './paging.ts'
import { selectRows } from './selectRows.ts'

/**
 * A list that reads its records page by page. A subclass gives `fetchListData` and `_listTemplate`; one with a template
 * of its own draws the list where it calls `_constructList`.
 */
export class PagedListView extends LegacyView {
  declare pagination: Paging
  declare listDOM?: HTMLElement
  /** Names the list for those who can't see it. */
  declare listLabel?: string
  declare scrollingContainer?: Element
  /** "multiple" lets the user select several rows, with the shift key a whole range. */
  declare selectable?: string | boolean
  /** Reads at once when the list is drawn. */
  declare autoBind?: boolean
  declare showSelectedCheckBox?: boolean
  /** Marks by record id. */
  declare checkedItems: ObservableRecord & Record<string, unknown>
  declare preSelectedIds?: string[]
  declare draggable?: boolean
  /** Expected height of a row, for the size of the first page. */
  declare initialItemHeight?: number
  declare autoSelectFirstItem?: boolean
  declare selectItemsAfterUpdate?: boolean
  declare restoreSelectedItems?: boolean
  declare itemFilters?: unknown[]
  declare itemFilterProperty?: string
  declare ignoreLastSelection?: boolean
  declare activeInput?: () => boolean
  declare initialLoadOptions?: object
  declare totalElements?: number
  declare source: ListSource
  declare selectedIds: Set<string>
  /** The row that has the focus. */
  declare focusedId?: string
  /** The row that had the focus last. */
  declare leftId?: string
  declare columns: number
  declare isScrollBound: boolean
  declare isUnfolded: boolean
  declare showsEmptyContent?: boolean
  /** The finished read that the view has worked on. */
  declare completedRead: number
  declare stopDragging?: () => void

  override get EVENTS() {
    return {
      ...super.EVENTS,
      LIST_ITEM_ADDED: 'list:item:added',
      LIST_SELECTION_CHANGED: 'list:selection:changed',
      LIST_ITEM_DRAG_START: 'list:item:drag:start',
      LIST_ITEM_DRAG_CANCEL: 'list:item:drag:cancel',
      LIST_ITEM_DRAG_END: 'list:item:drag:end',
    }
  }

  get PAGING(): typeof PAGING {
    return PAGING
  }

  override init(options: object): void {
    super.init({ selectable: true, pagination: { type: PAGING.ALL }, ...options })
    this.pagination = { ...this.pagination }
    this.checkedItems = new ObservableRecord() as this['checkedItems']
    this.selectedIds = observable.set<string>()
    this.columns = 1
    this.isScrollBound = false
    this.isUnfolded = false
    this.completedRead = 0
    this.source = this._getDataSource(true)
    this.untilDestroyed(() => this.source.clear())
  }

  override afterRender(): void {
    super.afterRender()
    this.scrollingContainer ??= this.listDOM?.parentElement ?? undefined
    this.setPagination(this.pagination)
    if (this.draggable) this.setDraggable()
    if (this.initialLoadOptions || this.autoBind) this.load(this.initialLoadOptions)
    const { preSelectedIds = [] } = this
    for (const id of this.showSelectedCheckBox ? preSelectedIds : preSelectedIds.slice(0, 1))
      this.checkedItems[id] = true
  }

  /** Hands over a page: `{ data, totalElements }`. */
  async fetchListData(_request: ReadRequest): Promise<ListReply> {
    return { data: [], totalElements: 0 }
  }

  _listTemplate(item: ListItem): ReactNode {
    return String(item.get('name') ?? '')
  }

  /** Every second row. */
  _altListTemplate(item: ListItem): ReactNode {
    return this._listTemplate(item)
  }

  _getEmptyContentTemplate(): ReactNode {
    return <EmptyContainer />
  }

  _getSort(): Sort | undefined {
    return undefined
  }

  setPagination(wish: PagingType | Partial<Paging>): void {
    this.pagination = changePaging(this.pagination, wish)
    this.followScrolling(false)
  }

  override load(options: object = {}): void {
    this.initialLoadOptions = options
    if (!this.view && !this.listDOM) return
    if (this.showSelectedCheckBox && !this.restoreSelectedItems) this.uncheckAll()
    this.source.clear()
    this.source = this._getDataSource(true)
    this.isUnfolded = false
    this.toggleEmptyList(false)
    runInAction(() => this.selectedIds.clear())
    this.followScrolling(false)
    void this.readPage(this.firstPage)
  }

  /** What a failed read leaves is shown; the services tell the user why. */
  async readPage(page: number, options: object = {}): Promise<void> {
    try {
      await this.source.read(page, options)
    } catch (error) {
      ErrorLog.error(`${this.constructor.name} -> read`, error)
    }
  }

  /** The list's source; a fresh one begins with the first page. */
  _getDataSource(isFresh = false): ListSource {
    if (!isFresh && this.source) return this.source
    const source = new ListSource(
      (request) => {
        const reading = this.fetchListData(request)
        return this.pagination.type === PAGING.ALL ? reading.then((all) => pageLocally(all, request.data)) : reading
      },
      ({ data }) => ({
        keepsHeld: Boolean(data.preserveData) || (data.page > 1 && this.pagination.type !== PAGING.NAVIGATION),
        accepts: (item) => !source.pageSize || !this.isFiltered(item),
      }),
      this,
    )
    this.completedRead = 0
    runInAction(() => {
      source.options = this.initialLoadOptions ?? {}
      source.sorting = this._getSort()
      source.pageSize = this.firstPageSize
    })
    return source
  }

  /** Sizes the pages by what the screen shows, and reads the first one again. */
  setPageSizeByDOM(): void {
    const { listDOM } = this
    const row = listDOM?.querySelector('[role=option]')?.getBoundingClientRect()
    const screen = listDOM?.parentElement
    if (!row || !screen) return
    // A list that grows with its rows has the whole window.
    const isBounded = Math.abs(screen.clientHeight - listDOM.offsetHeight) > 1
    const size = { width: screen.clientWidth, height: isBounded ? screen.clientHeight : window.innerHeight }
    const { columns, pageSize } = measurePage(row, size, this.pagination.type)
    this.columns = columns
    this.setPagination({ ...this.pagination, pageSize })
    runInAction(() => (this.source.pageSize = this.pagination.pageSize))
    void this.readPage(1)
  }

  /** The rows stand in the page, after a read or another change of them. */
  _listDataBound(): void {
    if (this.completedRead !== this.source.reads) {
      this.completedRead = this.source.reads
      this._onFetchComplete()
    }
    if (!this.source.hasFailed) this.handleScroll()
    this._onDatabound()
  }

  /** Where a list works on with its drawn rows. */
  _onDatabound(): void {}

  _onFetchComplete(): void {
    const { type, pageSize } = this.pagination
    const { items, totalElements } = this.source
    const wasBound = this.isScrollBound
    this.totalElements = totalElements
    if ((type === PAGING.SCROLL || type === PAGING.NAVIGATION) && !wasBound && items.length) {
      if (!pageSize) this.setPageSizeByDOM()
      this.followScrolling(true)
    }
    const stored = this.findItemById(String(this.readSelection() ?? ''))
    if ((stored && !wasBound) || (items.length > 0 && this.source.pageSize !== 1)) this.restoreSelection(stored)
    this.toggleEmptyList(!items.length)
    if (!items.length) this._onItemSelect(undefined, true)
    if (this.restoreSelectedItems) this.restoringSelectedItems()
  }

  toggleEmptyList(isEmpty: boolean): void {
    this.set('showsEmptyContent', isEmpty)
  }

  /** Where a list ticks rows again after a read; the marks themselves are kept. */
  restoringSelectedItems(): void {}

  isMaxSelectedRowsCount(): boolean {
    return false
  }

  /** A row's configuration button was pressed. */
  _nodeConfigurationSelect(_item: ListItem, _event: MouseEvent): void {}

  _onListDomClick(event: MouseEvent): void {
    const target = event.target as Element
    const item = this.findItem(target)
    const isConfiguration = Boolean(
      target.closest('.js-configuration') ?? target.closest('button')?.querySelector('.js-configuration'),
    )
    if (!item) {
      const last = this.getCurrentSelection()
      if (last && (!this.ignoreLastSelection || this.activeInput?.())) this.selectAlone(last)
    } else if (isConfiguration) this._nodeConfigurationSelect(item, event)
    else {
      const rows = this.source.items.map(({ id }) => id)
      const isMultiple = this.selectable === 'multiple'
      this.setSelected(isMultiple ? selectRows([...this.selectedIds], item.id, rows, event) : [item.id])
      if (this.showSelectedCheckBox) this.tick(item, event)
      // A click can also take a row out of the selection.
      if (this.isSelected(item)) this.selectItem(item, false)
      else this._onItemSelect(item, false)
    }
  }

  _onListDomDoubleClick(_event: MouseEvent): void {}

  _onItemSelect(item?: ListItem, isProgrammatic = false, items: ListItem[] = this.getAllSelected()): void {
    const { lang: _, ...record } = item?.toJSON() ?? {}
    const selected = items.map((selected) => selected.toJSON())
    this.trigger(this.EVENTS.LIST_SELECTION_CHANGED, {
      item: record,
      items: selected.length || !item ? selected : [record],
      userSelect: !isProgrammatic,
    })
  }

  /** Selects the row and keeps it in the address. The user's clicks come here too, with their rows marked already. */
  selectItem(itemOrId?: ListItem | string, isProgrammatic = true): void {
    const item = typeof itemOrId === 'string' ? this.findItemById(itemOrId) : itemOrId
    if (!item) return
    if (isProgrammatic || !this.isSelected(item)) this.setSelected([item.id])
    this._onItemSelect(item, isProgrammatic)
  }

  updateSelectedItems(items: ListItem[]): void {
    this.setSelected(items.map(({ id }) => id))
  }

  getCurrentSelection(): ListItem | undefined {
    return this.getAllSelected().at(-1)
  }

  /** The selected rows in the order in which they were selected; with checkboxes those that are ticked. */
  getAllSelected(): ListItem[] {
    const { checkedItems } = this
    const ids = this.showSelectedCheckBox
      ? Object.keys(checkedItems).filter((id) => checkedItems[id])
      : [...this.selectedIds]
    return ids.map((id) => this.findItemById(id)).filter((item) => item !== undefined)
  }

  isSelected({ id }: ListItem): boolean {
    return this.selectedIds.has(id)
  }

  /** The record of the row that the element belongs to. */
  findItem(element?: Element | null): ListItem | undefined {
    const row = element?.closest<HTMLElement>('[role=option]')
    return row ? this.findItemById(row.dataset.id ?? '') : undefined
  }

  findItemById(id: string): ListItem | undefined {
    return this.source.items.find((item) => String(item.id) === String(id))
  }

  findNode({ id }: { id: string }): HTMLElement | undefined {
    return this.listDOM?.querySelector<HTMLElement>(`[role=option][data-id=${JSON.stringify(String(id))}]`) ?? undefined
  }

  firstItem(): ListItem | undefined {
    return this.source.items[0]
  }

  itemsLength(): number {
    return this.source.items.length
  }

  addItem(record?: object, index = 0, keepsSelection = false): ListItem | undefined {
    if (!record || !this.view) return undefined
    const item = this.source.adopt(record)
    this.source.replace(this.source.items.toSpliced(index, 0, item))
    if (!keepsSelection) this.selectAlone(item)
    this.toggleEmptyList(false)
    this.trigger(this.EVENTS.LIST_ITEM_ADDED, { item })
    return item
  }

  removeItem(idOrItem: string | { id: string }): void {
    const id = typeof idOrItem === 'string' ? idOrItem : idOrItem.id
    const index = this.source.items.findIndex((item) => item.id === id)
    this.source.replace(this.source.items.filter((item) => item.id !== id))
    // The keyboard goes on at the row that follows.
    if (index >= 0 && this.leftId === id) this.set('leftId', (this.source.items[index] ?? this.source.items.at(-1))?.id)
    if (this.pagination.type !== PAGING.NAVIGATION) this.source.closeGap()
    runInAction(() => this.selectedIds.delete(id))
    this.toggleEmptyList(!this.source.items.length)
  }

  /** Takes over the fields of a changed record with the same id. */
  updateItem(record: { id: string }): void {
    const item = this.findItemById(record.id)
    const fields = record instanceof ObservableRecord ? record.toJSON() : record
    for (const [field, value] of Object.entries(fields)) item?.set(field, value)
  }

  setDraggable(element = this.listDOM): void {
    this.stopDragging?.()
    if (!element) return
    const { LIST_ITEM_DRAG_START, LIST_ITEM_DRAG_CANCEL, LIST_ITEM_DRAG_END } = this.EVENTS
    this.stopDragging = dragRows(element, {
      onStart: (originalEvent) => {
        const item = this.findItem(originalEvent.target as Element)
        const items = item ? this.takeUp(item) : []
        if (items.length > 0) this.trigger(LIST_ITEM_DRAG_START, { item, items, originalEvent })
        else originalEvent.preventDefault()
      },
      onCancel: (originalEvent) => this.trigger(LIST_ITEM_DRAG_CANCEL, { originalEvent }),
      onEnd: (originalEvent) => this.trigger(LIST_ITEM_DRAG_END, { originalEvent }),
    })
  }

  /** The rows that are dragged by this one. Without any, it stays. */
  protected takeUp(item: ListItem): ListItem[] {
    if (!this.getAllSelected().length) this.selectAlone(item)
    return this.getAllSelected()
  }

  override redrawState(): void {
    const id = this.readSelection()
    const item = id ? this.findItemById(String(id)) : undefined
    if (item && !this.isSelected(item)) this.selectAlone(item)
  }

  override destroy(): void {
    this.stopDragging?.()
    this.followScrolling(false)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    return this._constructList()
  }

  /** The list with the buttons for further pages. */
  _constructList(): ReactNode {
    return (
      <div className="ov-paged-list">
        <PagingButton view={this} />
        <div className="ov-paged-list__scroller">
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: each row hears its keys itself */}
          <div
            role="listbox"
            aria-label={this.listLabel || this.lang.core.list.label}
            className="ov-list"
            aria-multiselectable={this.selectable === 'multiple'}
            aria-busy={this.source.isLoading}
            onClick={this.proxy(this._onListDomClick)}
            onDoubleClick={this.proxy(this._onListDomDoubleClick)}
            {...bind(this, { element: 'listDOM' })}
          >
            <ListRows view={this} />
          </div>
          {this.showsEmptyContent && !this.source.isLoading && this._getEmptyContentTemplate()}
        </div>
        {this.pagination.type === PAGING.NAVIGATION && this.source.totalPages > 1 && (
          <Pagination
            wrapperCls="js-pagination"
            totalPages={this.source.totalPages}
            currentPage={this.source.page}
            onPageClick={(index) => void this.readPage(index + 1)}
          />
        )}
      </div>
    )
  }

  /** Tab enters the list at one row: that of the selection, the one left last, or the first. From there the arrows lead on. */
  get tabStop(): ListItem | undefined {
    const { items } = this.source
    const find = (wanted?: string) => items.find(({ id }) => id === wanted)
    return find(this.focusedId) ?? items.find((item) => this.isSelected(item)) ?? find(this.leftId) ?? items[0]
  }

  /** A checkbox before the row's template, if the list has checkboxes. */
  _wrapCheckbox(template: ReactNode, item: ListItem): ReactNode {
    if (!this.showSelectedCheckBox) return template
    return (
      <>
        <input
          type="checkbox"
          className="item-checkbox"
          tabIndex={-1}
          // The row itself tells that it is ticked.
          inert
          readOnly
          checked={Boolean(this.checkedItems[item.id])}
          {...bind(item, { invisible: 'hideCheckbox' })}
        />
        {template}
      </>
    )
  }

  private get firstPage(): number {
    const { type, page = 1 } = this.pagination
    return type === PAGING.ALL || type === PAGING.SCROLL ? 1 : page
  }

  private get firstPageSize(): number | undefined {
    const { type } = this.pagination
    const screen = this.listDOM?.parentElement
    if (this.initialItemHeight && screen) {
      const rows = Math.floor((screen.clientHeight / this.initialItemHeight) * 1.5)
      this.pagination = { ...this.pagination, pageSize: rows * this.columns || undefined }
    }
    const wished = this.pagination.pageSize ?? PAGE_SIZES[type]
    if (wished) return Math.min(LARGEST_PAGE, wished)
    // One record shows how many more there is room for.
    return type === PAGING.SCROLL && !this.isScrollBound ? 1 : undefined
  }

  private isFiltered(item: ListItem): boolean {
    return Boolean(this.itemFilterProperty && this.itemFilters?.includes(item.get(this.itemFilterProperty)))
  }

  private followScrolling(isBound: boolean): void {
    const handleScroll = this.proxy(this.handleScroll)
    const change = isBound ? 'addEventListener' : 'removeEventListener'
    this.isScrollBound = isBound
    // A list without a height of its own moves with whatever scrolls around it.
    document[change]('scroll', handleScroll, true)
    window[change]('resize', handleScroll)
  }

  /** Reads on until the list reaches beyond what can be seen. */
  private handleScroll(): void {
    const { source, scrollingContainer: container } = this
    const hasMore = this.isScrollBound && source.page < source.totalPages
    if (this.pagination.type !== PAGING.SCROLL || !hasMore || source.isLoading || !container?.clientHeight) return
    const belowPage = container.getBoundingClientRect().bottom - window.innerHeight
    if (Math.max(heightBelow(container), belowPage) < NEAR_END) void this.readPage(source.page + 1)
  }

  private selectAlone(item: ListItem): void {
    this.setSelected([item.id])
    this._onItemSelect(item, true)
  }

  /** After a read: the row that the address names, or the first one. Small pages begin with the list alone. */
  private restoreSelection(stored?: ListItem): void {
    const isAlone = this.pageResolution === this.RESOLUTIONS.SMALL
    const item = stored ?? (this.autoSelectFirstItem && !this.getCurrentSelection() ? this.firstItem() : undefined)
    if (!item || isAlone || this.isSelected(item)) return
    this.selectAlone(item)
    if (this.selectItemsAfterUpdate) this.updateSelectedItems([item])
  }

  private setSelected(ids: string[]): void {
    runInAction(() => {
      this.selectedIds.clear()
      for (const id of ids) this.selectedIds.add(id)
    })
    this.keepSelection(ids.at(-1))
  }

  private tick({ id }: ListItem, { shiftKey }: MouseEvent): void {
    if (shiftKey && this.selectable === 'multiple') {
      for (const selected of this.selectedIds) this.checkedItems[selected] = true
    } else if (this.checkedItems[id]) delete this.checkedItems[id]
    else if (!this.isMaxSelectedRowsCount()) this.checkedItems[id] = true
  }

  private uncheckAll(): void {
    for (const id of Object.keys(this.checkedItems)) delete this.checkedItems[id]
  }
}
