import clsx from 'clsx'
import { type ComponentType, type ElementType, type JSXElementConstructor, memo, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { DivContainer } from '../../layout/DivContainer.tsx'
import { type ListHeading, ListHeadings } from './ListHeadings.tsx'
import { heightBelow, NEAR_END } from './nearEnd.ts'
import { idOf, processData } from './processData.ts'
import { RowWindow } from './RowWindow.tsx'
import { SelectableListItem } from './SelectableListItem.tsx'
import { Spinner } from './Spinner.tsx'
import { selectionAfterClick } from './selection.ts'

export interface ListPage<Item> {
  data?: Item[] | null
  totalElements?: number
  totalPages?: number
}

/** What the list learns a click from: the row, whose `item` is the record. */
export interface ClickedRow<Item> {
  props: { item?: Item }
}

type Change<Item extends object> = (list: DataList<Item>, item: Item | undefined, selection: Item[]) => unknown

export interface DataListProps<Item extends object> extends BaseProps {
  baseCls?: string
  listClass?: string
  /** Class of the block around the list. */
  listWrapper?: string
  listType?: ElementType
  idProperty?: string
  /** Draws an item: gets the item's own fields, `itemProps`, `item`, `isSelected` and `onItemDidClick`. */
  itemClass?: JSXElementConstructor<never>
  emptyClass?: JSXElementConstructor<never>
  loadingClass?: JSXElementConstructor<never>
  itemProps?: object
  /** Height of a row in pixels, for the size of a page. */
  itemHeight?: number
  /** 0: as many rows as the screen shows, and some more. */
  pageSize?: number
  /** The page loaded first, counted from 0. */
  pageNumber?: number
  /** Hides the rows while a page loads. */
  pageLoadingIndicator?: boolean
  /** Each page is added to the rows; otherwise it replaces them. */
  appendData?: boolean
  autoSelectFirstItem?: boolean
  maxSelection?: number
  /** No click leaves fewer selected, unless none at all. */
  minSelection?: number
  canUnselect?: boolean
  selection?: Item[] | null
  /** Rows given by the page; while there are any, loaded ones aren't shown. */
  data?: Item[]
  dataService?: (
    pageNumber: number,
    pageSize: number,
    sortField?: string,
    sortDirection?: string,
  ) => Promise<ListPage<Item> | Item[] | null | undefined>
  processData?: typeof processData
  sortField?: string
  sortDirection?: string
  listHeadings?: ListHeading[]
  /** One more class of the block around the list. */
  sectionBody?: string
  isSortable?: boolean
  /** Class of the headings that have none of their own. */
  sortStyle?: string
  /** Names the list for those who can't see it. */
  title?: string
  onSortAction?: (sortField: string) => unknown
  /** The element that scrolls the list, if that isn't the list's own block. */
  scrollContainer?: Element | null
  onDataDidLoad?: (list: DataList<Item>, items: Item[]) => unknown
  /** Asked before a click selects another item. */
  maySelect?: () => Promise<boolean>
  onSelectionWillChange?: Change<Item>
  onSelectionDidChange?: Change<Item>
  onItemDidClick?: (list: DataList<Item>, item: Item) => unknown
  onItemDidAdd?: (list: DataList<Item>, item: Item) => unknown
  onItemDidRemove?: (list: DataList<Item>, item: Item) => unknown
  onItemDidUpdate?: (list: DataList<Item>, item: Item) => unknown
  onItemDidScroll?: (list: DataList<Item>, container: Element) => unknown
  onAllSelected?: (list: DataList<Item>) => unknown
  onAllUnselected?: (list: DataList<Item>) => unknown
}

export interface DataListState<Item> {
  loading: boolean
  selection: Item[]
  /** The items loaded so far. */
  data?: Item[]
  dataLoaded?: boolean
  pageSize?: number
  itemHeight?: number
  pageNumber?: number
  totalElements?: number
  totalPages?: number
  error?: boolean
  /** Why. */
  failure?: unknown
}

/** A page holds more rows than are seen, so that the list scrolls and can ask for more. */
const PAGE_RESERVE = 1.2

/** A list that loads its items page by page and lets them be selected. Feature lists derive from it or fill it. */
export class DataList<Item extends object = Record<string, unknown>, P = object, S = object> extends BaseComponent<
  P & DataListProps<Item>,
  S & DataListState<Item>
> {
  static override readonly defaultProps: DataListProps<object> = {
    ...BaseComponent.defaultProps,
    baseCls: 'ov-list',
    listWrapper: '',
    listType: 'ul',
    idProperty: 'id',
    itemClass: SelectableListItem,
    emptyClass: DivContainer,
    loadingClass: Spinner,
    itemProps: {},
    itemHeight: 22,
    pageSize: 0,
    pageNumber: 0,
    pageLoadingIndicator: false,
    appendData: true,
    autoSelectFirstItem: true,
    maxSelection: 1,
    minSelection: 1,
    canUnselect: false,
    selection: null,
    data: [],
    dataService: () => Promise.resolve([]),
    processData,
    listHeadings: [],
    sectionBody: '',
  }

  /** The block around the list. */
  container: HTMLElement | null = null
  private readonly reads = new NewestRead()
  private scroller: Element | null = null

  constructor(props: P & DataListProps<Item>) {
    super(props)
    this.state = { ...this.state, loading: true, selection: props.selection ?? [] }
  }

  override componentDidMount(): void {
    window.addEventListener('resize', this.handleWindowResize)
    this.followScroller()
    this.keepOneStop()
    void this.fetchData()
  }

  override componentDidUpdate(previous: P & DataListProps<Item>, previousState: S & DataListState<Item>): void {
    this.followScroller()
    this.keepOneStop()
    if (this.state.data !== previousState.data) this.fillContainer()
    const { selection, data } = this.props
    if (selection !== previous.selection && selection && !this.isSame(selection, previous.selection ?? [])) {
      this.setList({ selection })
    }
    if (data !== previous.data) this.selectFirst(this.items)
  }

  override componentWillUnmount(): void {
    window.removeEventListener('resize', this.handleWindowResize)
    this.scroller?.removeEventListener('scroll', this.handleContainerScroll)
    this.reads.drop()
  }

  /** The items that are shown. */
  get items(): Item[] {
    const { data } = this.props
    return data?.length ? data : (this.state.data ?? [])
  }

  async fetchData(
    pageNumber = this.state.pageNumber ?? this.props.pageNumber ?? 0,
    sortField = this.props.sortField,
    sortDirection = this.props.sortDirection,
  ): Promise<void> {
    const { idProperty, appendData, processData: merge = processData, onDataDidLoad } = this.props
    const itemHeight = this.state.itemHeight || this.props.itemHeight || 0
    const pageSize = this.state.pageSize || this.props.pageSize || this.countVisibleRows(itemHeight)
    this.setList({ loading: true, error: false })
    let data: Item[]
    try {
      const page = await this.readPage(pageNumber, pageSize, sortField, sortDirection)
      if (!page) return
      // Rows have come or gone since the last page, and moved others from one page to another.
      const { totalElements, data: held = [] } = this.state
      const hasMoved = appendData && page.totalElements !== undefined && page.totalElements !== totalElements
      const whole =
        hasMoved && pageNumber > 0
          ? await this.readPage(0, pageSize * (pageNumber + 1), sortField, sortDirection)
          : page
      if (!whole) return
      data = merge(hasMoved ? [] : held, whole.data ?? [], idProperty, appendData)
      this.setList({
        data,
        dataLoaded: true,
        loading: false,
        pageSize,
        itemHeight,
        pageNumber,
        totalElements: page.totalElements ?? data.length,
        totalPages: page.totalPages,
      })
    } catch (error) {
      ErrorLog.error('DataList -> fetchData', error)
      this.setList({ loading: false, dataLoaded: true, error: true, failure: error })
      return
    }
    const items = this.props.data?.length ? this.props.data : data
    onDataDidLoad?.(this.self, items)
    this.selectFirst(items)
  }

  clearItems(): void {
    this.reads.drop()
    this.setList({ data: [], selection: [], loading: false, pageNumber: 0, totalElements: 0 })
  }

  addItem(item: Item): void {
    this.setList({ data: [...(this.state.data ?? []), item] })
    this.props.onItemDidAdd?.(this.self, item)
  }

  removeItem(item: Item): void {
    const { data = [], selection } = this.state
    const isOther = (held: Item) => this.idOf(held) !== this.idOf(item)
    this.setList({ data: data.filter(isOther), selection: selection.filter(isOther) })
    this.props.onItemDidRemove?.(this.self, item)
  }

  /** Puts the item in the place of the held one with the same id. */
  updateItem(item: Item): void {
    const { data = [], selection } = this.state
    const replace = (held: Item) => (this.idOf(held) === this.idOf(item) ? item : held)
    this.setList({ data: data.map(replace), selection: selection.map(replace) })
    this.props.onItemDidUpdate?.(this.self, item)
  }

  getSelection(): Item[] {
    return this.state.selection
  }

  /** Selects the item alone; without one, nothing is selected any longer. */
  selectItem(item?: Item | null): void {
    this.changeSelection(item ? [item] : [], item ?? undefined)
  }

  selectAllItems(): void {
    this.changeSelection(this.items, undefined)
    this.props.onAllSelected?.(this.self)
  }

  unselectAllItems(): void {
    this.changeSelection([], undefined)
    this.props.onAllUnselected?.(this.self)
  }

  handleItemDidClick = async ({ props: { item } }: ClickedRow<Item>): Promise<void> => {
    if (!item) return
    const { idProperty = 'id', maxSelection = 1, minSelection = 1, canUnselect = false, maySelect } = this.props
    const { selection } = this.state
    const next = selectionAfterClick(selection, item, { idProperty, maxSelection, minSelection, canUnselect })
    const isChanged = !this.isSame(next, selection)
    if (isChanged && maySelect && !(await maySelect())) return
    if (isChanged) this.changeSelection(next, item)
    this.props.onItemDidClick?.(this.self, item)
  }

  handleContainerScroll = (): void => {
    const { scroller } = this
    if (!scroller) return
    this.props.onItemDidScroll?.(this.self, scroller)
    if (heightBelow(scroller) < NEAR_END) this.fetchNextPage()
  }

  handleWindowResize = (): void => {
    this.fillContainer()
  }

  override render(): ReactNode {
    const { listWrapper, sectionBody, loadingClass, pageLoadingIndicator } = this.props
    const { loading } = this.state
    const Loading = loadingClass as ComponentType | undefined
    const { items } = this
    const isWaiting = loading && (pageLoadingIndicator || items.length === 0) && !this.props.data?.length
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: follows the focus of its rows
      <div
        ref={this.setContainer}
        className={clsx('ov-list-block', listWrapper, sectionBody)}
        aria-busy={loading}
        onFocus={this.keepOneStop}
      >
        {!isWaiting && (items.length ? this.renderList(items) : this.renderEmpty())}
        {loading && !this.props.data?.length && Loading && <Loading />}
      </div>
    )
  }

  renderEmpty(): ReactNode {
    const Empty = this.props.emptyClass as ComponentType<{ error?: boolean }> | undefined
    return Empty && <Empty error={this.state.error} />
  }

  _renderHeader(headings: ListHeading[]): ReactNode {
    const { isSortable, sortStyle, onSortAction } = this.props
    const styled = headings.map((heading) => ({ sortStyle, ...heading }))
    return styled.length > 0 && <ListHeadings headings={styled} onSort={isSortable ? onSortAction : undefined} />
  }

  protected renderList(items: Item[]): ReactNode {
    const { listType: List = 'ul', baseCls, listClass, listHeadings = [], itemClass, itemProps } = this.props
    const selected = new Set(this.state.selection.map(this.idOf))
    return (
      <List className={clsx(baseCls, listClass)} aria-label={this.props.title}>
        {this._renderHeader(listHeadings)}
        <RowWindow
          items={items}
          renderRow={(item, index) => (
            <ListRow
              key={(this.idOf(item) as string | undefined) ?? `row ${index}`}
              itemClass={itemClass as ComponentType<object>}
              itemProps={itemProps}
              item={item}
              isSelected={selected.has(this.idOf(item))}
              onItemDidClick={this.handleItemDidClick}
            />
          )}
        />
      </List>
    )
  }

  private changeSelection(selection: Item[], item: Item | undefined): void {
    this.props.onSelectionWillChange?.(this.self, item, this.state.selection)
    this.setList({ selection })
    this.props.onSelectionDidChange?.(this.self, item, selection)
  }

  private selectFirst([first]: Item[]): void {
    if (this.props.autoSelectFirstItem && first && !this.state.selection.length) this.selectItem(first)
  }

  /** Nothing when a later call has overtaken this one. */
  private async readPage(
    ...asked: Parameters<NonNullable<DataListProps<Item>['dataService']>>
  ): Promise<ListPage<Item> | undefined> {
    const reply = await this.reads.run(() => this.props.dataService?.(...asked))
    if (!reply) return undefined
    return Array.isArray(reply.answer) ? { data: reply.answer } : (reply.answer ?? {})
  }

  private fetchNextPage(): void {
    const { loading, pageNumber = 0, totalPages = 0 } = this.state
    if (this.props.appendData && !loading && pageNumber + 1 < totalPages) void this.fetchData(pageNumber + 1)
  }

  /** A list that doesn't fill its container can't be scrolled to its end. */
  private fillContainer(): void {
    const { scrollContainer } = this.props
    if (scrollContainer && scrollContainer.scrollHeight <= scrollContainer.clientHeight) this.fetchNextPage()
  }

  private countVisibleRows(itemHeight: number): number {
    const height = this.props.scrollContainer?.clientHeight || window.innerHeight
    return Math.floor(Math.floor(height / (itemHeight || 1)) * PAGE_RESERVE)
  }

  private followScroller(): void {
    const scroller = this.props.scrollContainer ?? this.container
    if (scroller === this.scroller) return
    this.scroller?.removeEventListener('scroll', this.handleContainerScroll)
    scroller?.addEventListener('scroll', this.handleContainerScroll, { passive: true })
    this.scroller = scroller
  }

  /** Tab comes to one row, from which the arrows lead on: what a row is about often stands behind them all. */
  private keepOneStop = (): void => {
    const rows = [...(this.container?.querySelectorAll<HTMLElement>('li[tabindex]') ?? [])]
    const stop =
      rows.find((row) => row.contains(document.activeElement)) ??
      rows.find((row) => row.hasAttribute('aria-current')) ??
      rows[0]
    for (const row of rows) row.tabIndex = row === stop ? 0 : -1
  }

  private setContainer = (element: HTMLElement | null): void => {
    this.container = element
  }

  private idOf = (item: Item): unknown => idOf(item, this.props.idProperty ?? 'id')

  private isSame(one: Item[], other: Item[]): boolean {
    return one.length === other.length && one.every((item, index) => this.idOf(item) === this.idOf(other[index]!))
  }

  /** Derived lists have more state, which these changes leave alone. */
  private setList(change: Partial<DataListState<Item>>): void {
    this.setState(change as S & DataListState<Item>)
  }

  private get self(): DataList<Item> {
    return this as unknown as DataList<Item>
  }
}

interface ListRowProps {
  itemClass: ComponentType<object>
  itemProps?: object
  item: object
  isSelected: boolean
  onItemDidClick: unknown
}

/** Draws a row again only when something of it has changed, not when others have. */
const ListRow = memo(
  function ListRow({ itemClass: Row, itemProps, ...own }: ListRowProps) {
    return <Row {...own.item} {...itemProps} {...own} />
  },
  (before, after) =>
    before.item === after.item &&
    before.isSelected === after.isSelected &&
    before.itemClass === after.itemClass &&
    isShallowEqual(before.itemProps ?? {}, after.itemProps ?? {}),
)

function isShallowEqual(one: object, other: object): boolean {
  const entries = Object.entries(one)
  return (
    entries.length === Object.keys(other).length &&
    entries.every(([name, value]) => Object.is(value, (other as Record<string, unknown>)[name]))
  )
}
