import { LegacyView } from '../core/LegacyView.tsx'
import type { RecordEvent } from '../core/ObservableRecord.ts'
import { cancelClick, watchPageClicks } from '../core/watchPageClicks.ts'

type Host = LegacyView & { hide(): void }

/** Hides the view that it belongs to on a click outside of it. That click does nothing else. */
export class ClickOutsidePlugin extends LegacyView {
  declare pluginContainer: Host
  declare stopWatching?: () => void

  override init(options: object): void {
    super.init(options)
    const host = this.pluginContainer
    const handleSet = this.proxy(this._onVisibilityChange)
    host.bind('set', handleSet)
    this.untilDestroyed(() => host.unbind('set', handleSet))
    // The host may have been shown while this was loading.
    if (host.get('visible')) this.startWatching()
  }

  _onVisibilityChange({ field, value }: Pick<RecordEvent, 'field' | 'value'>): void {
    if (field !== 'visible') return
    this.endWatch()
    if (value) this.startWatching()
  }

  _onDocumentClick(event: MouseEvent): void {
    const { element } = this.pluginContainer
    const target = event.target as Element
    if (element && isVisible(target) && !element.contains(target)) this.pluginContainer.hide()
    cancelClick(event)
  }

  override destroy(): void {
    this.endWatch()
    super.destroy()
  }

  private startWatching(): void {
    this.stopWatching = watchPageClicks(this.proxy(this._onDocumentClick))
  }

  private endWatch(): void {
    this.stopWatching?.()
    this.stopWatching = undefined
  }
}

const isVisible = (element: Element) => element.getClientRects().length > 0

export default ClickOutsidePlugin
