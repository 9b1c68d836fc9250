import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { bySlot } from './bySlot.ts'

const POSITION = { PRIMARY: 'primary', SECONDARY: 'secondary' } as const

export interface OffCanvasPageProps extends BaseProps {
  /** The page's parts, each with a `layoutRole` of `OffCanvasPage.LAYOUT`. */
  children?: ReactNode
  /** Also gives the page's inner elements their class names. */
  wrapperCls?: string
  className?: string
  hasOffCanvasPrimary?: boolean
  hasOffCanvasSecondary?: boolean
  /** The owner keeps the panels open and closed. */
  showPrimaryCanvas?: boolean
  showSecondaryCanvas?: boolean
  headerBottom?: boolean
  /** A panel that may ask before it closes lies over the page and gets the presses beside it. */
  hasPromptable?: boolean
  onCanvasOverlayDidClick?: (isOpen: boolean, position: 'primary' | 'secondary') => unknown
  onPromptableOverlayDidClick?: () => unknown
  onClick?: (event: MouseEvent) => unknown
}

/** The frame of a page: a header, a body and up to two panels that slide in from the sides. */
export class OffCanvasPage extends BaseComponent<OffCanvasPageProps> {
  static readonly LAYOUT = {
    HEADER: 'header',
    MODULE: 'module',
    OFF_CANVAS_LEFT: 'off-canvas-left',
    OFF_CANVAS_RIGHT: 'off-canvas-right',
  } as const
  static readonly OFF_CANVAS = { POSITION } as const
  static override readonly defaultProps: OffCanvasPageProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    hasOffCanvasPrimary: false,
    hasOffCanvasSecondary: false,
    showPrimaryCanvas: false,
    showSecondaryCanvas: false,
    headerBottom: false,
    hasPromptable: false,
    onCanvasOverlayDidClick: () => Promise.resolve(),
    onClick: () => Promise.resolve(),
  }

  handleOverlayDidClick = (): void => {
    const { hasPromptable, showPrimaryCanvas, showSecondaryCanvas } = this.props
    if (hasPromptable) this.props.onPromptableOverlayDidClick?.()
    else if (showPrimaryCanvas) this.props.onCanvasOverlayDidClick?.(false, POSITION.PRIMARY)
    else if (showSecondaryCanvas) this.props.onCanvasOverlayDidClick?.(false, POSITION.SECONDARY)
  }

  override render(): ReactNode {
    const { wrapperCls, className, headerBottom, hasPromptable, onClick } = this.props
    const { hasOffCanvasPrimary, hasOffCanvasSecondary, showPrimaryCanvas, showSecondaryCanvas } = this.props
    const slots = bySlot(this.props.children, OffCanvasPage.LAYOUT)
    const classOf = (part: string) => clsx(`ov-page${part}`, wrapperCls && `${wrapperCls}${part}`)
    // biome-ignore lint/a11y: no control; closes the panel for those who press beside it
    const overlay = <div data-layer className="overlay-trigger" onClick={this.handleOverlayDidClick} />
    return (
      // biome-ignore lint/a11y: only listens to the presses on what it holds
      <div
        className={clsx(
          classOf(''),
          className,
          headerBottom && 'mod-header-bottom',
          showPrimaryCanvas && 'toggle-primary-canvas',
          showSecondaryCanvas && 'toggle-secondary-canvas',
          hasPromptable && 'has-promptable',
        )}
        onClick={onClick}
      >
        {hasOffCanvasPrimary && <div className="ov-off-canvas-ctr primary">{slots['off-canvas-left']}</div>}
        <div className={classOf('-ctr')}>
          <div className={classOf('-ctr-header')}>
            {slots.header}
            {overlay}
          </div>
          <main className={classOf('-ctr-body')}>{slots.module}</main>
          {overlay}
        </div>
        {hasOffCanvasSecondary && <div className="ov-off-canvas-ctr secondary">{slots['off-canvas-right']}</div>}
      </div>
    )
  }
}
