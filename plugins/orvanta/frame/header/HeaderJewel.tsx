/*
 * Draws a header button from its props alone: an icon, an optional badge and a click handler. It
 * keeps no state, so whoever shows it passes a new count.
 */
import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface HeaderJewelProps extends BaseProps {
  wrapperCls?: string
  icon?: string
  /**
   * Also serves as the button's name and its label for screen readers, since the icon has no text.
   */
  tooltip?: string
  /**
   * True by default, so a badgeCount alone shows nothing. Once it is false, a count of 0 is drawn
   * too.
   */
  hideBadge?: boolean
  badgeCount?: number
  onClick?: (event: MouseEvent) => unknown
}

/** A small icon button of the header, with a count where there is something to tell. */
export class HeaderJewel extends BaseComponent<HeaderJewelProps> {
  /**
   * Replaces the static defaults of the base class, which is why those are spread in first.
   */
  static override readonly defaultProps: HeaderJewelProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    icon: '',
    tooltip: '',
    hideBadge: true,
    badgeCount: 0,
    onClick: () => Promise.resolve(),
  }

  override render(): ReactNode {
    const { wrapperCls, icon, tooltip, hideBadge, badgeCount, onClick } = this.props
    return (
      <button
        type="button"
        className={clsx(wrapperCls, 'header-jewel button button-tertiary mod-icon')}
        data-tt="tooltip"
        name={tooltip}
        title={tooltip}
        aria-label={tooltip}
        onClick={onClick}
      >
        {hideBadge ? <span /> : <span className="badge">{badgeCount}</span>}
        <span className={clsx(icon, 'header-jewel-icon')}> </span>
      </button>
    )
  }
}
