import './previews.css'
import type { ComponentType, ReactNode } from 'react'
import { LegacyView, type ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import type { PreviewItem, PreviewProps } from './PreviewItem.ts'

/** A tab or a preview that is handed its item, before or after it is rendered. Each item is drawn afresh. */
export class ItemView<Item = PreviewItem> extends LegacyView {
  declare item?: Item
  /** What came with the item. */
  declare more: unknown[]
  declare loads?: number

  override load(item?: Item, ...more: unknown[]): void {
    this.more = more
    this.loads = (this.loads ?? 0) + 1
    this.item = item
  }

  override loadResource(item?: Item, ...more: unknown[]): void {
    this.load(item, ...more)
  }
}

/** The older view around a component. */
export function viewOf<Item>(Content: ComponentType<PreviewProps<Item>>): ViewClass<ItemView<Item>> {
  return class extends ItemView<Item> {
    override _tplContent(): ReactNode {
      return this.item && <Content key={this.loads} itemData={this.item} context="drive" />
    }
  }
}

/** A tab of another area, whose code comes when it is first shown. */
export function tabOnDemand(load: () => Promise<ViewClass>): ViewClass<ItemView> {
  return class extends ItemView {
    override _tplContent(): ReactNode {
      const { item, more } = this
      const handOver = (tab: Pick<ItemView, 'load'>) => tab.load(item, ...more)
      return item && <LegacyViewRenderer key={this.loads} load={load} onComponentDidLoad={handOver} />
    }
  }
}
