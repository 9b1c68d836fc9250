import { CHOICE_LIST } from '#ui-kit/elements/choices/CHOICE_LIST.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { StandardsOverlay } from './StandardsOverlay.ts'

/** An overlay and all that it opens as one panel, which any host can show. It is done when the last of them is. */
export class OverlayStack extends LegacyView {
  declare first: StandardsOverlay
  declare depth: number

  override get EVENTS() {
    return { ...super.EVENTS, DISPOSE: 'dispose' }
  }

  override get elementCls(): string {
    return 'ov-standards-stack'
  }

  get allowContainers(): string {
    return `.${CHOICE_LIST}`
  }

  override afterRender(): void {
    super.afterRender()
    this.depth = 0
    this.push(this.first)
  }

  close(): void {
    this.trigger(this.EVENTS.DISPOSE)
  }

  private push(panel: StandardsOverlay): void {
    this.depth += 1
    panel.bind(panel.EVENTS.PROMPT, (request: { panel: StandardsOverlay }) => this.push(request.panel))
    panel.one(panel.EVENTS.DISPOSE, () => {
      panel.destroy()
      this.depth -= 1
      if (this.depth === 0) this.close()
    })
    void panel.render(this.element)
  }
}
