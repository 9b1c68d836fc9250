/*
 * Watches the page's clicks while the host is shown and calls the host's hide method when one
 * lands outside. The host's "set" event drives it: each change of the trigger property ends the
 * running watch, and true starts a new one. The watch and the layer live outside the host's
 * element, so both have to be ended here as well when the plugin is destroyed.
 */
import { LegacyView } from '../core/LegacyView.tsx'
import type { RecordEvent } from '../core/ObservableRecord.ts'
import { cancelClick, watchPageClicks } from '../core/watchPageClicks.ts'

const MODES = { HIDE: 'HIDE', CONFIRM: 'CONFIRM' } as const

type Host = LegacyView & Record<string, unknown>

/** Hides the view that it belongs to on a click outside of it. That click does nothing else. */
export class ClickOutsidePlugin extends LegacyView {
  static readonly MODES = MODES

  /** In `CONFIRM` a layer over the page catches the click. */
  declare mode: keyof typeof MODES
  /** The host's field that tells whether it is shown. */
  declare triggerProperty: string
  /**
   * The host's method called on a click outside, with the event. If it returns true, the layer
   * stays.
   */
  declare triggerMethod: string
  /** Selector of further areas that count as inside. */
  declare containerClass: string
  declare layer?: HTMLElement
  declare stopWatching?: () => void

  override init(options: object): void {
    super.init({
      mode: MODES.HIDE,
      triggerProperty: 'visible',
      triggerMethod: 'hide',
      containerClass: '',
      ...options,
    })
    const host = this.pluginContainer
    if (!host) return
    const handleSet = this.proxy(this._onVisibilityChange)
    host.bind('set', handleSet)
    this.untilDestroyed(() => host.unbind('set', handleSet))
    // The host may have been shown while this was loading.
    if (host.get(this.triggerProperty)) this.startWatching()
  }

  _onVisibilityChange({ field, value }: Pick<RecordEvent, 'field' | 'value'>): void {
    if (field !== this.triggerProperty) return
    // Ended first in either case, so a property set to true twice still leaves one watch.
    this.endWatch()
    if (value === true) this.startWatching()
    else this.removeLayer()
  }

  _onDocumentClick(event: MouseEvent): void {
    const host = this.pluginContainer as Host | undefined
    const target = event.target as Element
    // A target without boxes on the page, such as one already removed or hidden, doesn't count as
    // outside.
    const isOutside = host?.element && isVisible(target) && !host.element.contains(target)
    if (isOutside && !this._isOnOtherContainers(event)) {
      const hide = host[this.triggerMethod]
      if (typeof hide !== 'function') return
      // In CONFIRM the watch goes on, since the host may stay shown; it ends once the trigger
      // property changes.
      if (this.mode === MODES.HIDE) this.endWatch()
      if (hide.call(host, event) !== true) this.removeLayer()
    }
    cancelClick(event)
  }

  _isOnOtherContainers({ target }: Event): boolean {
    // Without a selector no further area counts as inside.
    return Boolean(this.containerClass && (target as Element).closest(this.containerClass))
  }

  override destroy(): void {
    this.removeLayer()
    this.endWatch()
    super.destroy()
  }

  private startWatching(): void {
    this.endWatch()
    this.stopWatching = watchPageClicks(this.proxy(this._onDocumentClick))
    if (this.mode === MODES.CONFIRM) this.addLayer()
  }

  private endWatch(): void {
    this.stopWatching?.()
    this.stopWatching = undefined
  }

  private addLayer(): void {
    if (this.pluginContainer?.element) this.pluginContainer.element.style.zIndex = 'var(--ov-z-overlay)'
    // A layer that is still there is used again, so there is at most one.
    this.layer ??= document.createElement('div')
    this.layer.className = 'ov-click-layer'
    document.body.append(this.layer)
  }

  private removeLayer(): void {
    this.layer?.remove()
    this.layer = undefined
  }
}

const isVisible = (element: Element) => element.getClientRects().length > 0

export default ClickOutsidePlugin
