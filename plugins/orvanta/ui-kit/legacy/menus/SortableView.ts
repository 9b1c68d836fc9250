// Kept for its names: nothing in the product uses this file.

import { AppEventBus } from '#foundation/events/buses.ts'
import { LegacyView } from '../core/LegacyView.tsx'
import { type Sortable, type SortSettings, sortChildren } from './sortChildren.ts'

interface SortableOptions extends Partial<SortSettings> {
  /** The list whose children are sorted. */
  targetElem?: HTMLElement
}

/** Makes a list sortable by dragging. Each step is told to the whole application. */
export class SortableView extends LegacyView {
  declare widget?: Sortable

  sortable({ targetElem, ...options }: SortableOptions): void {
    if (!targetElem) return
    const given = Object.entries(options).filter(([, value]) => value !== undefined && value !== null && value !== '')
    this._destroyProperty(this.widget)
    this.widget = sortChildren(targetElem, {
      onStart: this.proxy(this.onStart),
      onMove: this.proxy(this.onMove),
      onEnd: this.proxy(this.onEnd),
      onChange: this.proxy(this.onChange),
      onCancel: this.proxy(this.onCancel),
      ...Object.fromEntries(given),
    })
  }

  onStart(data: DragEvent): void {
    AppEventBus.trigger('sort:start', { data })
  }

  onMove(data: DragEvent): void {
    AppEventBus.trigger('sort:move', { data })
  }

  onEnd(data: DragEvent): void {
    AppEventBus.trigger('sort:end', { data })
  }

  onChange(data: DragEvent): void {
    AppEventBus.trigger('sort:change', { data })
  }

  onCancel(data: DragEvent): void {
    AppEventBus.trigger('sort:cancel', { data })
  }

  override destroy(): void {
    this._destroyProperty(this.widget)
    super.destroy()
  }
}
