/*
 * Draws a row of tabs and a panel for each entry of dataSource, and shows the panel at
 * currentIndex. Tab, panel, entry and count belong together by index alone, so their order must
 * stay the same. Clicks, the address and the default tab all lead through selectTab to
 * _onTabSelected, which stores the index, makes a content on first use and triggers the change
 * event. Contents are kept in the owner's entries as contentInstance until the strip is destroyed.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { handleTabKey } from '../../elements/tabs/tabKeys.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyView, type ViewClass } from '../core/LegacyView.tsx'
import type { EventHandler } from '../core/ObservableRecord.ts'

export interface TabEntry {
  name?: string
  spriteCssClass?: string
  /** The view that the tab shows, made when the tab is first selected. */
  content?: ViewClass
  /**
   * Handed to the content's constructor; an empty object takes its place if there is none.
   */
  config?: object
  /** Events of the content, with their handlers in the same order. */
  EVENTS?: string[]
  /**
   * An event without a handler at its index is left unbound.
   */
  EVENT_HANDLERS?: EventHandler[]
  /**
   * Written by the strip into the owner's entry. While it is set, selecting the tab again makes no
   * second content.
   */
  contentInstance?: LegacyView
}

interface TabStripOptions {
  dataSource?: (TabEntry | string)[]
  dataTextField?: string
  defaultTab?: number
  /** On large pages only. */
  autoSelectFirstItem?: boolean
  forceSelectFirstItem?: boolean
  SELECTION_STATE?: string
}

/** Tabs over older views. The selected tab is kept in the address. */
export class TabStripView extends LegacyView {
  declare dataSource: (TabEntry | string)[]
  declare dataTextField: string
  declare defaultTab: number
  declare autoSelectFirstItem: boolean
  declare forceSelectFirstItem?: boolean
  declare tabDOM?: HTMLElement
  declare contentsDOM?: HTMLElement
  /** No tab is selected at first. */
  declare currentIndex?: number
  /**
   * Badge numbers by tab index. A count of 0 still shows a badge; only a missing one shows none.
   */
  declare counts: Record<number, number>

  override get EVENTS() {
    return { ...super.EVENTS, TAB_SELECTION_CHANGED: 'tab:selection:changed' }
  }

  /**
   * The name under which the address keeps the index: with the second tab selected, the hash is
   * '#/tab-s=1'.
   */
  override get SELECTION_STATE(): string {
    return 'tab-s'
  }

  override init({ dataSource = [], ...options }: TabStripOptions): void {
    super.init({ dataTextField: 'name', defaultTab: 0, autoSelectFirstItem: true, ...options })
    // A plain list: the owner finds its content views in its own entries.
    this.dataSource = dataSource
    this.counts = {}
  }

  override afterRender(): void {
    super.afterRender()
    const isLarge = this.pageResolution === this.RESOLUTIONS.LARGE
    const selectsItself = this.forceSelectFirstItem || (this.autoSelectFirstItem && isLarge)
    // Reads the address before the default is considered, so a tab named there leaves currentIndex
    // set and the default is skipped.
    this.redrawState()
    if (selectsItself && this.currentIndex === undefined) this.selectTab(this.findTab(this.defaultTab))
  }

  /**
   * An address without a number for this strip leaves the selection as it is.
   */
  override redrawState(): void {
    const index = this.readSelection()
    if (typeof index === 'number') this.selectTab(this.findTab(index))
  }

  firstTab(): Element | undefined {
    return this.findTab(0)
  }

  /**
   * Undefined until the tabs are drawn, and for an index beyond the last one.
   */
  findTab(index: number): Element | undefined {
    return this.tabDOM?.children[index]
  }

  /**
   * Turns the -1 of a missing or foreign element into undefined, so that it cannot be taken for an
   * index.
   */
  findTabIndex(tab?: Element | null): number | undefined {
    const index = tab ? [...(this.tabDOM?.children ?? [])].indexOf(tab) : -1
    return index < 0 ? undefined : index
  }

  getCurrentTab(): Element | undefined {
    return this.currentIndex === undefined ? undefined : this.findTab(this.currentIndex)
  }

  getCurrentContent(): LegacyView | undefined {
    return this.currentIndex === undefined ? undefined : this.getTabContent(this.currentIndex)
  }

  getTabContent(index: number): LegacyView | undefined {
    return contentOf(this.dataSource[index])
  }

  /** A badge behind the tab's title. */
  updateCount(index: number, count: number): void {
    this.counts = { ...this.counts, [index]: count }
  }

  /**
   * The tab that is already selected is ignored, so a repeated click triggers no event.
   */
  selectTab(tab?: Element | null): void {
    if (tab && tab !== this.getCurrentTab()) this._onTabSelected({ item: tab })
  }

  /**
   * The content is made before the event is triggered, so handlers find contentInstance set even
   * on a tab's first selection. Its drawing may still be under way then.
   */
  _onTabSelected({ item: tab }: { item: Element }): void {
    const index = this.findTabIndex(tab)
    const entry = index === undefined ? undefined : this.dataSource[index]
    if (index === undefined || !entry) return
    this.currentIndex = index
    this.keepSelection(index)
    const contentElement = this.contentsDOM?.children[index]
    if (typeof entry === 'object' && entry.content && !entry.contentInstance) this.createContent(entry, contentElement)
    this.trigger(this.EVENTS.TAB_SELECTION_CHANGED, {
      item: entry,
      contentElement,
      index,
      tab,
      contentInstance: contentOf(entry),
    })
  }

  override destroy(): void {
    // Only tabs that were selected once have a content; the others give undefined here.
    this._destroyProperty(...this.dataSource.map(contentOf))
    super.destroy()
  }

  override _tplContent(): ReactNode {
    return (
      <div className="tab-view-container ov-tabstrip">
        <div
          role="tablist"
          className="ov-tabs"
          onKeyDown={handleTabKey as never}
          {...bind(this, { element: 'tabDOM' })}
        >
          {this.dataSource.map((entry, index) => this.renderTab(entry, index))}
        </div>
        <div {...bind(this, { element: 'contentsDOM' })}>
          {this.dataSource.map((_, index) => this.renderPanel(index))}
        </div>
      </div>
    )
  }

  private renderTab(entry: TabEntry | string, index: number): ReactNode {
    // With no selection every tab can be reached by the Tab key; afterwards only the selected one
    // can. For three tabs and currentIndex 1 the tabIndex values are -1, 0 and -1.
    const isSelected = index === this.currentIndex
    const count = this.counts[index]
    return (
      <button
        key={index}
        type="button"
        role="tab"
        aria-selected={isSelected}
        tabIndex={isSelected || this.currentIndex === undefined ? 0 : -1}
        onClick={(event) => this.selectTab(event.currentTarget)}
      >
        {typeof entry === 'object' && entry.spriteCssClass && <span className={clsx(entry.spriteCssClass)} />}
        <span className="tab-title">{this.textOf(entry)}</span>
        {count !== undefined && <span className="badge">{count}</span>}
      </button>
    )
  }

  /**
   * React leaves the panel empty, and createContent draws the content into it. Other panels are
   * hidden rather than removed, so their contents keep their place in the page.
   */
  private renderPanel(index: number): ReactNode {
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll a long panel
    return <div key={index} role="tabpanel" tabIndex={0} hidden={index !== this.currentIndex} />
  }

  private textOf(entry: TabEntry | string): string {
    return typeof entry === 'string' ? entry : String((entry as Record<string, unknown>)[this.dataTextField] ?? '')
  }

  /**
   * Expects an entry with a content class and no instance yet, which _onTabSelected checks.
   * Handlers are bound before the drawing starts, so events triggered during it reach them.
   */
  private createContent(entry: TabEntry, element?: Element): void {
    const Content = entry.content!
    const content = new Content(entry.config ?? {})
    entry.contentInstance = content
    for (const [index, event] of (entry.EVENTS ?? []).entries()) {
      const handler = entry.EVENT_HANDLERS?.[index]
      if (handler) content.bind(event, handler)
    }
    void content.render(element)
  }
}

/**
 * Entries that are plain strings have a title but never a content.
 */
const contentOf = (entry?: TabEntry | string) => (typeof entry === 'object' ? entry.contentInstance : undefined)
