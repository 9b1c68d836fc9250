import type { StandardsAttachResult } from '#foundation/records/Standard.ts'
import { CHOICE_LIST } from '#ui-kit/elements/choices/CHOICE_LIST.ts'
import type { FocusPlace } from '#ui-kit/focus/FocusPlace.ts'
import { currentPlace } from '#ui-kit/focus/keepFocus.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import { holdFocus } from '#ui-kit/pickers/standards/holdFocus.ts'
import './standards-overlays.css'

/** What the panels for standards share: each takes the focus, gives it back, and closes alone on Escape. */
export class StandardsOverlay extends ActionPanel {
  /** Whether it is shown as a flyout. */
  declare visible?: boolean
  declare opener?: FocusPlace

  override get EVENTS() {
    return { ...super.EVENTS, STANDARDS_ATTACHING: 'standards:attaching' }
  }

  override get elementCls(): string {
    return `${super.elementCls} ov-standards-overlay`
  }

  /** The open lists of its fields float outside of it, but belong to it. */
  get allowContainers(): string {
    return `.${CHOICE_LIST}`
  }

  override init(options: object): void {
    super.init({ item: {}, opener: currentPlace(), ...options })
  }

  override afterRender(): void {
    super.afterRender()
    const element = this.element!
    element.setAttribute('role', 'group')
    element.setAttribute('aria-label', this.title ?? '')
    this.untilDestroyed(holdFocus(element, () => this.close(), this.opener))
  }

  attachingItems({ addItems, removedIds }: StandardsAttachResult): void {
    this.trigger(this.EVENTS.STANDARDS_ATTACHING, { addItems, removedIds })
    this.close()
  }

  /** While another panel covers this one, neither finger nor keyboard reaches it. */
  override prompt(panel?: LegacyView, center?: boolean, isStatic?: boolean): void {
    this.element?.toggleAttribute('inert', Boolean(panel))
    panel?.one(this.EVENTS.DISPOSE, () => this.element?.removeAttribute('inert'))
    super.prompt(panel, center, isStatic)
  }

  /** Shows or hides the panel as a flyout over a dimmed page. */
  async toggle(show: boolean, anchor?: HTMLElement): Promise<void> {
    if (!this.element) {
      if (!show) return
      await this.render(anchor)
    }
    const { element } = this
    const container = anchor ?? element?.parentElement
    if (!element || !container) return
    this.visible = show
    element.hidden = container.hidden = !show
    element.classList.toggle('flyout', show)
    const layers = container.parentElement?.querySelectorAll(':scope > .overlay') ?? []
    if (!show) for (const layer of layers) layer.remove()
    else if (!layers.length)
      container.after(Object.assign(document.createElement('div'), { className: 'overlay ov-standards-dimmer' }))
  }
}
