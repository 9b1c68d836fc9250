import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { useCover } from '#foundation/routing/useCover.ts'
import { usePanelFocus } from '../focus/takeFocus.ts'
import { bySlot } from './bySlot.ts'

const LAYOUT = {
  /** The layout's own role in the page around it. */
  MODULE: 'module',
  HEADER: 'header',
  PRIMARY: 'primary',
  SECONDARY: 'secondary',
  MOD_OVERLAY_COMPONENT: 'module-overlay',
} as const

type Pane = typeof LAYOUT.PRIMARY | typeof LAYOUT.SECONDARY

export interface ModuleContainerProps extends BaseProps {
  /** Parts with a `layoutRole` of `ModuleContainer.LAYOUT`. */
  children?: ReactNode
  wrapperCls?: string
  scopeCls?: string
  layoutRole?: string
  /** The secondary pane shows what is being made. */
  hasPreview?: boolean
  /** False hides the secondary pane. */
  showCollapsible?: boolean
  transitionEnabled?: boolean
  hasModuleOverlay?: boolean
  /** The pane under a panel that may ask before it closes. */
  promptable?: Pane | false
  /** A press beside that panel, or the browser's Back. */
  onPromptableOverlayDidClick?: () => unknown
  /** On small screens the secondary pane lies over the primary one; this is a press beside it, or the browser's Back. */
  handlePrimaryColOverlayDidClick?: () => unknown
}

/** The body of a page: a primary pane, and a secondary one that can be hidden. */
export class ModuleContainer extends BaseComponent<ModuleContainerProps> {
  static readonly LAYOUT = LAYOUT

  override render(): ReactNode {
    const { wrapperCls, scopeCls, hasPreview, showCollapsible, transitionEnabled, hasModuleOverlay } = this.props
    const slots = bySlot(this.props.children, LAYOUT)
    const hasSecondary = slots.secondary.length > 0
    return (
      <div
        className={clsx(
          'ov-module',
          scopeCls,
          wrapperCls,
          hasPreview && 'mod-has-preview',
          hasSecondary && showCollapsible !== false && 'mod-show-collapsible',
          transitionEnabled && 'mod-transition',
          hasModuleOverlay && 'mod-has-overlay',
        )}
      >
        {slots.header.length > 0 && <div className="ov-module__header">{slots.header}</div>}
        <div className="ov-module__primary">
          {slots.primary}
          {this.renderLayer('primary')}
          {/* biome-ignore lint/a11y: no control; closes the pane for those who press beside it */}
          <div
            data-layer
            className="ov-module__primary-overlay"
            onClick={() => this.props.handlePrimaryColOverlayDidClick?.()}
          />
        </div>
        {hasSecondary && (
          <SecondaryPane isOpened={showCollapsible} onClose={this.props.handlePrimaryColOverlayDidClick}>
            {slots.secondary}
            {this.renderLayer('secondary')}
          </SecondaryPane>
        )}
        {hasModuleOverlay && <div className="ov-module__overlay">{slots['module-overlay']}</div>}
      </div>
    )
  }

  private renderLayer(pane: Pane): ReactNode {
    if (this.props.promptable !== pane) return null
    return <PromptLayer onLeave={this.props.onPromptableOverlayDidClick} />
  }
}

function PromptLayer({ onLeave }: { onLeave?: () => unknown }) {
  const leave = () => onLeave?.()
  useCover(Boolean(onLeave), leave)
  // biome-ignore lint/a11y: no control; asks the panel above to close
  return <div className="ov-module__prompt-layer" onClick={leave} />
}

interface SecondaryPaneProps {
  isOpened?: boolean
  onClose?: () => unknown
  children: ReactNode
}

function SecondaryPane({ isOpened, onClose, children }: SecondaryPaneProps) {
  const pane = usePanelFocus<HTMLDivElement>(isOpened)
  const isBeside = useMediaQuery(MEDIA_QUERIES.LARGE)
  useCover(Boolean(isOpened && !isBeside && onClose), () => onClose?.())
  return (
    <div ref={pane} className="ov-module__secondary" tabIndex={-1}>
      {children}
    </div>
  )
}
