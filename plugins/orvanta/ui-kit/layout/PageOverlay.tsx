// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface PageOverlayProps extends BaseProps {
  wrapperCls?: string
  /** One more class, for the height at which the overlay lies. */
  layer?: string
  onOverlayDidClick?: (overlay: PageOverlay) => unknown
}

/** Covers the page behind a window and tells of presses on it. */
export class PageOverlay extends BaseComponent<PageOverlayProps, { visibility: 'open' | 'closed' }> {
  static override readonly defaultProps: PageOverlayProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    onOverlayDidClick: () => Promise.resolve(),
  }

  constructor(props: PageOverlayProps) {
    super(props)
    this.state = { ...this.state, visibility: 'open' }
  }

  handleClick = (): void => {
    this.setState(({ visibility }) => ({ visibility: visibility === 'open' ? 'closed' : 'open' }))
    this.props.onOverlayDidClick?.(this)
  }

  override render(): ReactNode {
    const { wrapperCls, layer } = this.props
    const className = clsx('overlay', wrapperCls, layer, this.state.visibility)
    // biome-ignore lint/a11y: no control; the window has its own ways of closing
    return <div data-layer className={className} onClick={this.handleClick} />
  }
}
