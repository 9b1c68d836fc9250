import clsx from 'clsx'
import { when } from 'mobx'
import type { MouseEvent, ReactNode } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { ObservableRecord, setHolder } from '../core/ObservableRecord.ts'
import { DropdownMenuView, type MenuEntry } from '../menus/DropdownMenuView.tsx'
import { TreeNodes } from './TreeNodes.tsx'
import { type TreeItem, type TreeReply, type TreeRequest, TreeSource } from './TreeSource.ts'
import { TreeWidget } from './TreeWidget.ts'

/** How long expanding waits for children that don't come. */
const LONGEST_WAIT = 1600

/** A tree whose items are read as they are expanded. A subclass gives `fetchTreeData`. */
export class TreeView extends LegacyView {
  /** The tree itself, once the view is rendered. */
  declare treeWidget?: TreeWidget
  declare treeDOM?: HTMLElement
  declare source: TreeSource
  declare selected?: TreeItem
  /** The node that has the focus. */
  declare focused?: TreeItem
  /** Selecting asks `_onItemAsyncSelect` first, which may refuse. */
  declare asyncSelectionChange?: boolean
  /** The owner's say in that. */
  declare maySelect?: (item: TreeItem) => Promise<boolean>
  declare autoSelectFirstItem?: boolean
  /** While a path opens, the first item isn't selected by itself. */
  declare private openingPaths?: number
  declare private nodeMenu?: DropdownMenuView
  declare dataTextField: string
  declare currentTheme: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      TREE_SELECTION_CHANGED: 'tree:selection:changed',
      TREE_SELECTION_RECLICK: 'tree:selection:reclick',
      TREE_ITEM_UPDATED: 'tree:item:updated',
      TREE_ITEM_REMOVED: 'tree:item:removed',
      NODE_CONFIG_SELECT: 'tree:node:configuration',
      /** For trees that have nothing left to select. */
      CLEAR_SELECTION: 'tree:selection:cleared',
    }
  }

  get THEME_TYPES(): Record<string, string> {
    return { THEME_DEFAULT: '', THEME_LIGHT: 'mod-light' }
  }

  override get SELECTION_STATE(): string {
    return 'tree-s'
  }

  override init(options: object): void {
    super.init({ dataTextField: 'text', currentTheme: this.THEME_TYPES.THEME_DEFAULT, ...options })
    this.source = this._getDataSource()
    setHolder(this.source, this, 'items')
    this.untilDestroyed(() => this.source.close())
    this.untilDestroyed(() => this.nodeMenu?.destroy())
  }

  override afterRender(): void {
    super.afterRender()
    this.treeWidget = new TreeWidget(
      this.source,
      () => this.treeDOM,
      () => this.selected,
      (item) => {
        this.selected = item
      },
    )
    void this.reload()
  }

  /** The children of the item that the request names, or the top level. */
  async fetchTreeData(_request: TreeRequest): Promise<TreeReply> {
    return []
  }

  _getDataSource(): TreeSource {
    return this.source ?? new TreeSource((request) => this.fetchTreeData(request))
  }

  async reload(): Promise<void> {
    try {
      const isNewest = await this.source.read()
      if (isNewest && this.view) this._autoSelectFirstItem()
    } catch (error) {
      ErrorLog.error(`${this.constructor.name} -> reload`, error)
    }
  }

  /** The item that the address names, else the first one if the tree selects by itself. */
  _autoSelectFirstItem(): void {
    const stored = this.findItemById(String(this.readSelection() ?? ''))
    const item =
      stored ?? (this.autoSelectFirstItem && !this.openingPaths && !this.selected ? this.firstItem() : undefined)
    if (item) void this.selectQuietly(item)
  }

  firstItem(): TreeItem | undefined {
    return this.source.items[0]
  }

  /** Tab enters a tree at one node, that of the selection or the first. From there the arrows lead on. */
  findTabStop(top: TreeItem[]): TreeItem | undefined {
    const wanted = this.focused ?? this.selected
    const path = wanted && this.treeWidget?.find((held) => held === wanted) ? this.findItemPath(wanted) : []
    if (!path[0] || !top.includes(path[0])) return top[0]
    // Nothing inside a closed branch can have the focus.
    return path.find(({ expanded }) => !expanded) ?? path.at(-1)
  }

  findItem(node?: Element | TreeItem | null): TreeItem | undefined {
    return node instanceof ObservableRecord ? node : this.treeWidget?.dataItem(node)
  }

  findItemById(id: string): TreeItem | undefined {
    return this.treeWidget?.find((item) => String(item.id) === String(id))
  }

  findItemsByField(field: string, value: unknown): TreeItem[] {
    return [...this.source.all()].filter((item) => item.get(field) === value)
  }

  findByText(text: string): HTMLElement[] {
    const items = this.findItemsByField(this.dataTextField, text)
    return items.map((item) => this.findNode(item)).filter((node) => node !== undefined)
  }

  /** The items from the top down to this one. */
  findItemPath(item: TreeItem): TreeItem[] {
    const parent = this.source.parentOf(item)
    return parent ? [...this.findItemPath(parent), item] : [item]
  }

  findNode(item?: TreeItem): HTMLElement | undefined {
    return item && this.treeWidget?.findByUid(item.uid)
  }

  /** The node that is selected. */
  getCurrentSelection(): HTMLElement | undefined {
    return this.treeWidget?.select()
  }

  clearSelection(): void {
    this.treeWidget?.clearSelection()
  }

  addItem(record: object, parent?: TreeItem | Element, isSilent = false): TreeItem {
    const item = this.source.insert(record, this.findItem(parent))
    if (!isSilent) this.trigger(this.EVENTS.TREE_ITEM_UPDATED, { item })
    return item
  }

  updateItem(record: { id: string }): void {
    const item = this.findItemById(record.id)
    if (!item) return
    const fields: Record<string, unknown> = record instanceof ObservableRecord ? record.toJSON() : { ...record }
    // The tree keeps these itself.
    for (const own of ['items', 'uid', 'index']) delete fields[own]
    for (const [field, value] of Object.entries(fields)) item.set(field, value)
    this.refreshItem(item)
  }

  refreshItem(item: TreeItem): void {
    this.trigger(this.EVENTS.TREE_ITEM_UPDATED, { item })
  }

  removeItem(itemOrId: TreeItem | string, isSilent = false): void {
    const item = this.resolve(itemOrId)
    if (!item) return
    if (this.selected === item) this.treeWidget?.clearSelection()
    this.source.remove(item)
    if (!isSilent) this.trigger(this.EVENTS.TREE_ITEM_REMOVED, { item })
  }

  /** Expands the items of the path, root first, and marks the last one. Asked early, it waits for the top level. */
  async expandPath(path: { id: string }[], isNotSelected = false): Promise<void> {
    this.openingPaths = (this.openingPaths ?? 0) + 1
    try {
      await this.waitForChildren(this.source)
      for (const { id } of path) await this.expandItem(id)
    } finally {
      this.openingPaths -= 1
    }
    const last = path.at(-1)
    const item = last && this.findItemById(last.id)
    if (item && !isNotSelected) this.treeWidget?.select(item)
  }

  /** Resolves with the item once its children are there, at the latest after a moment; with nothing if it has none. */
  async expandItem(itemOrId: TreeItem | string, childId?: string, isForced?: boolean): Promise<TreeItem | undefined> {
    const item = this.resolve(itemOrId)
    if (!item?.hasChildren || !this.treeWidget) return undefined
    void this.treeWidget.expand(item)
    const hasArrived = await this.waitForChildren(item, LONGEST_WAIT)
    const child = hasArrived && childId ? this.findItemById(childId) : undefined
    if (child) await this.selectQuietly(child, isForced)
    return item
  }

  selectItem(itemOrId: TreeItem | string, extra?: unknown, isForced = false): Promise<unknown> | undefined {
    const item = this.resolve(itemOrId)
    const previous = this.selected
    if (!this.treeWidget || !item) return undefined
    if (!isForced && item.uid === previous?.uid) {
      this._onItemRecklick(item)
      return Promise.resolve()
    }
    if (this.asyncSelectionChange) return this.selectIfAllowed(item, previous, extra)
    this._onItemSelect(item, extra)
    this.showSelected(item)
    return Promise.resolve()
  }

  /** May refuse the selection by failing. */
  async _onItemAsyncSelect(item: TreeItem, extra?: unknown): Promise<unknown> {
    if (this.maySelect && !(await this.maySelect(item))) throw new Error('The selection stays')
    return this._onItemSelect(item, extra)
  }

  _onItemSelect(item: TreeItem, sync?: unknown): unknown {
    this.trigger(this.EVENTS.TREE_SELECTION_CHANGED, { item, path: this.findItemPath(item), sync })
    return undefined
  }

  /** The selected item was selected again. */
  _onItemRecklick(item: TreeItem): void {
    this.trigger(this.EVENTS.TREE_SELECTION_RECLICK, { item })
  }

  _nodeConfigurationSelect(item: TreeItem, event: Event | MouseEvent): void {
    this.trigger(this.EVENTS.NODE_CONFIG_SELECT, { item, e: event })
  }

  /** Opens a node's menu, in the place of another node's. */
  protected showMenu<Entry extends MenuEntry>(
    opener: Element,
    dataSource: Entry[],
    onChoose: (entry: Entry) => unknown,
  ): void {
    this.nodeMenu?.destroy()
    const menu = new DropdownMenuView({
      dataSource,
      hideOnScroll: true,
      scrollingContainer: this.element?.parentElement,
    })
    menu.bind(menu.EVENTS.MENU_SELECTION_CHANGED, ({ item }: { item: Entry }) => onChoose(item))
    this.nodeMenu = menu
    void menu.show(opener)
  }

  /** Swaps the item with the one before it. */
  moveUp(itemOrId: TreeItem | string): [TreeItem, TreeItem] | undefined {
    return this.swap(itemOrId, -1)
  }

  moveDown(itemOrId: TreeItem | string): [TreeItem, TreeItem] | undefined {
    return this.swap(itemOrId, 1)
  }

  /** False when the press was on a node's configuration button. */
  _checkItemRightClick(event: Event | MouseEvent): false | undefined {
    const target = event.target as Element
    const button = target.closest(TOOLTIP_BUTTON) ?? target.closest('.list-item')?.querySelector(TOOLTIP_BUTTON)
    const isConfiguration = button?.matches('.js-configuration') || button?.querySelector('.js-configuration')
    const item = this.findItem(button)
    if (!item || !isConfiguration || target.closest('.ov-tree__twig')) return undefined
    event.preventDefault()
    this._nodeConfigurationSelect(item, event)
    return false
  }

  _onTreeClick(event: MouseEvent): void {
    const target = event.target as Element
    const item = this.findItem(target)
    if (!item) return
    const isConfiguration = target.closest(TOOLTIP_BUTTON) && this._checkItemRightClick(event) === false
    if (target.closest('.ov-tree__twig')) this.treeWidget?.toggle(target)
    else if (!isConfiguration) void this.selectQuietly(item)
  }

  /** What a node shows. */
  _nodeTemplate(item: TreeItem): ReactNode {
    return String(item.get(this.dataTextField) ?? item.get('name') ?? '')
  }

  override redrawState(): void {
    const id = this.readSelection()
    const item = id ? this.findItemById(String(id)) : undefined
    if (item && item !== this.selected) void this.selectQuietly(item)
  }

  override _tplContent(): ReactNode {
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: each node hears its keys itself
      <div
        role="tree"
        className={clsx('ov-tree', this.currentTheme)}
        onClick={this.proxy(this._onTreeClick)}
        onContextMenu={this.proxy(this._checkItemRightClick)}
        {...bind(this, { element: 'treeDOM' })}
      >
        <TreeNodes view={this} items={this.source.items} level={1} tabStop={this.findTabStop(this.source.items)} />
      </div>
    )
  }

  private resolve(itemOrId: TreeItem | string): TreeItem | undefined {
    return typeof itemOrId === 'string' ? this.findItemById(itemOrId) : itemOrId
  }

  private async waitForChildren(owner: TreeItem | TreeSource, timeout?: number): Promise<boolean> {
    const waiting = when(() => Boolean(owner._loaded), { timeout })
    const stopWaiting = this.untilDestroyed(() => waiting.cancel())
    try {
      await waiting
      return !this.isDestroyed
    } catch {
      return false
    } finally {
      stopWaiting()
    }
  }

  /** For selections whose refusal concerns nobody: the tree shows it. */
  async selectQuietly(item: TreeItem, isForced = false): Promise<void> {
    await this.selectItem(item, undefined, isForced)?.catch(() => {})
  }

  private async selectIfAllowed(item: TreeItem, previous: TreeItem | undefined, extra: unknown): Promise<unknown> {
    try {
      const result = await this._onItemAsyncSelect(item, extra)
      this.showSelected(item)
      return result
    } catch (error) {
      if (previous) this.showSelected(previous)
      throw error
    }
  }

  private showSelected(item: TreeItem): void {
    this.keepSelection(item.id)
    // It may have been removed while it was asked about.
    if (this.treeWidget?.find((held) => held === item)) this.treeWidget.select(item)
  }

  private swap(itemOrId: TreeItem | string, step: 1 | -1): [TreeItem, TreeItem] | undefined {
    const item = this.resolve(typeof itemOrId === 'string' ? itemOrId : itemOrId.id)
    const neighbour = item && this.source.siblingsOf(item)[item.index + step]
    if (!item || !neighbour) return undefined
    this.source.insert(item, this.source.parentOf(item), neighbour.index)
    this.trigger(this.EVENTS.TREE_ITEM_UPDATED, { item })
    return [item, neighbour]
  }
}

const TOOLTIP_BUTTON = 'button[data-tt=tooltip]'
