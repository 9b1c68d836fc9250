/*
 * Builds the view class for a kind of item that is shown in tabs. Rendering creates either the tab
 * strip or the kind's single content; loading stores the adapted item and what goes with it. The
 * two may come in either order, so both end in `show`, which does nothing until there is an item.
 * `show` runs again at each change of tab, since only the current tab is given the item.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { TabStripView } from '#ui-kit/legacy/menus/TabStripView.tsx'
import { plain } from '../plain.ts'
import type { PreviewItem } from './PreviewItem.ts'
import { ItemView } from './viewOf.tsx'

export interface Tab<Item> {
  name: string
  content: ViewClass
  spriteCssClass?: string
  /** Shown behind its title. */
  count?: (item: Item) => number | undefined
}

/**
 * The functions in it are called for each preview and not once for the kind, so they may depend on
 * the user and on the language.
 */
export interface TabbedKind<Item> {
  tabs: (texts: typeof lang.drive.details.preview) => Tab<Item>[]
  /** The tab that a full preview opens on. */
  fullTab?: number
  /** On small screens no tab is open until the user chooses one. */
  waitsOnSmallScreens?: boolean
  /** Shows this alone when it is asked for `contentOnly`. */
  content?: ViewClass<ItemView<Item>>
  className?: () => string
  adapt?: (item: Item) => Item
  /** What the tabs get beside the item, of what came with it. */
  passOn?: (item: Item, ...more: never[]) => unknown[]
}

/** The preview of a kind whose item is shown in tabs. Each tab gets the item whenever it is selected. */
export function tabbedPreview<Item = PreviewItem>(kind: TabbedKind<Item>): ViewClass<ItemView<Item>> {
  return class TabbedPreview extends ItemView<Item> {
    /**
     * `declare` creates no field. A real one would, by the standard rules for class fields, be
     * reset to undefined after the base constructor had run.
     */
    declare fullPreview?: boolean
    declare contentOnly?: boolean
    declare onPageDidChange?: (page: number) => void
    declare onTabDidChange?: (index: number) => void
    declare detailTabDOM?: HTMLElement
    declare tabs: Tab<Item>[]
    declare tabStrip?: TabStripView
    declare content?: ItemView<Item>

    override afterRender(): void {
      super.afterRender()
      if (this.contentOnly && kind.content) {
        this.content = new kind.content()
        void this.content.render(this.detailTabDOM)
      } else this.createTabs()
      this.show()
    }

    /**
     * `passOn` sees the item as it was before `adapt` changed it. Before the first render the item
     * is only kept, and `afterRender` shows it.
     */
    override load(item: Item, ...more: never[]): void {
      const own = plain(item)
      super.load(kind.adapt?.(own) ?? own, ...(kind.passOn?.(own, ...more) ?? []))
      if (this.view) this.show()
    }

    /**
     * The strip and the content go first, while the view that holds them still exists.
     */
    override destroy(): void {
      this._destroyProperty(this.tabStrip, this.content)
      super.destroy()
    }

    override _tplContent(): ReactNode {
      const className = `ov-tabbed-preview panel-container ${kind.className?.() ?? ''}`
      return <div {...bind(this, { element: 'detailTabDOM' }, { className })} />
    }

    /**
     * A full preview opens on `fullTab` only if there is such a tab: with `fullTab` 1 and a single
     * tab it opens on 0. The listener is bound before the strip is rendered, so that a selection
     * made during rendering is heard too.
     */
    private createTabs(): void {
      const { fullPreview, onPageDidChange } = this
      this.tabs = kind.tabs(lang.drive.details.preview)
      this.tabStrip = new TabStripView({
        dataSource: this.tabs.map((tab) => ({ ...tab, config: { fullPreview, onPageDidChange } })),
        forceSelectFirstItem: !kind.waitsOnSmallScreens,
        defaultTab: (fullPreview && this.tabs[kind.fullTab ?? 0] && kind.fullTab) || 0,
        SELECTION_STATE: '',
      })
      this.tabStrip.bind(this.tabStrip.EVENTS.TAB_SELECTION_CHANGED, ({ index }: { index: number }) => {
        this.show()
        this.onTabDidChange?.(index)
      })
      void this.tabStrip.render(this.detailTabDOM)
    }

    private show(): void {
      const { item, tabStrip } = this
      if (!item) return
      this.tabs?.forEach((tab, index) => {
        const count = tab.count?.(item)
        if (count !== undefined) tabStrip?.updateCount(index, count)
      })
      // While no tab is open there may be no current content, and the item waits for the first
      // selection.
      const content: Pick<ItemView<Item>, 'load'> | undefined = this.content ?? tabStrip?.getCurrentContent()
      content?.load(item, ...this.more)
    }
  }
}
