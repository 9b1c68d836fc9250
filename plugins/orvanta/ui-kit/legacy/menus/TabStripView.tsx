import type { ReactNode } from 'react'
import { handleTabKey } from '../../elements/tabs/tabKeys.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyView, type ViewClass } from '../core/LegacyView.tsx'

export interface TabEntry {
  name?: string
  spriteCssClass?: string
  /** The view that the tab shows, made when the tab is first selected. */
  content?: ViewClass
  config?: object
  contentInstance?: LegacyView
}

interface TabStripOptions {
  dataSource?: TabEntry[]
  defaultTab?: number
  /** Also on small pages, which else begin with none selected. */
  forceSelectFirstItem?: boolean
}

/** Tabs over older views. */
export class TabStripView extends LegacyView {
  declare dataSource: TabEntry[]
  declare defaultTab: number
  declare forceSelectFirstItem?: boolean
  declare tabDOM?: HTMLElement
  declare contentsDOM?: HTMLElement
  /** No tab is selected at first. */
  declare currentIndex?: number
  declare counts: Record<number, number>

  override get EVENTS() {
    return { ...super.EVENTS, TAB_SELECTION_CHANGED: 'tab:selection:changed' }
  }

  override init({ dataSource = [], ...options }: TabStripOptions): void {
    super.init({ defaultTab: 0, ...options })
    // A plain list: the owner finds its content views in its own entries.
    this.dataSource = dataSource
    this.counts = {}
  }

  override afterRender(): void {
    super.afterRender()
    const isLarge = this.pageResolution === this.RESOLUTIONS.LARGE
    if (this.forceSelectFirstItem || isLarge) this.selectTab(this.findTab(this.defaultTab))
  }

  findTab(index: number): Element | undefined {
    return this.tabDOM?.children[index]
  }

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
    return this.dataSource[index]?.contentInstance
  }

  /** A badge behind the tab's title. */
  updateCount(index: number, count: number): void {
    this.counts = { ...this.counts, [index]: count }
  }

  selectTab(tab?: Element | null): void {
    if (tab && tab !== this.getCurrentTab()) this._onTabSelected({ item: tab })
  }

  _onTabSelected({ item: tab }: { item: Element }): void {
    const index = this.findTabIndex(tab)
    const entry = index === undefined ? undefined : this.dataSource[index]
    if (index === undefined || !entry) return
    this.currentIndex = index
    const contentElement = this.contentsDOM?.children[index]
    if (entry.content && !entry.contentInstance) this.createContent(entry, contentElement)
    this.trigger(this.EVENTS.TAB_SELECTION_CHANGED, {
      item: entry,
      contentElement,
      index,
      tab,
      contentInstance: entry.contentInstance,
    })
  }

  override destroy(): void {
    this._destroyProperty(...this.dataSource.map(({ contentInstance }) => contentInstance))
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

  private renderTab({ name, spriteCssClass }: TabEntry, index: number): ReactNode {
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
        {spriteCssClass && <span className={spriteCssClass} />}
        <span className="tab-title">{name}</span>
        {count !== undefined && <span className="badge">{count}</span>}
      </button>
    )
  }

  private renderPanel(index: number): ReactNode {
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll a long panel
    return <div key={index} role="tabpanel" tabIndex={0} hidden={index !== this.currentIndex} />
  }

  private createContent(entry: TabEntry, element?: Element): void {
    const Content = entry.content!
    const content = new Content(entry.config ?? {})
    entry.contentInstance = content
    void content.render(element)
  }
}
