import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import type { LegacyView } from '../core/LegacyView.tsx'
import { ViewSlot } from '../core/ViewSlot.tsx'
import { leaveByBack } from '../layouts/promptedPanels.ts'

export interface PromptableWrapperProps extends BaseProps {
  /** A panel that closes itself, or any view whose `EVENTS` has `DISPOSE`. */
  panel?: LegacyView
  onClose: (wrapper: PromptableWrapper) => unknown
}

/** An older panel inside a newer screen, until the panel is done, or the browser's Back leaves it. */
export class PromptableWrapper extends BaseComponent<PromptableWrapperProps> {
  override render(): ReactNode {
    return <ViewSlot className="promptable-wrapper" onMount={this.mountPanel} />
  }

  handleDispose = (): void => {
    this.props.panel?.destroy()
    void this.props.onClose(this)
  }

  private readonly mountPanel = (container: HTMLElement): (() => void) => {
    const { panel } = this.props
    if (panel?.EVENTS.DISPOSE) panel.bind(panel.EVENTS.DISPOSE, this.handleDispose)
    void panel?.render(container)
    const uncover = panel && leaveByBack(panel)
    return () => {
      uncover?.()
      panel?.destroy()
    }
  }
}
