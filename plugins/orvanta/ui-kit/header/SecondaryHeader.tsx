/*
 * Draws the bar at the top of a page from children that each name their place in layoutRole.
 * bySlot sorts them by role, and render sets the places in a fixed order, so the order in which an
 * owner passes different roles doesn't matter. The menu button keeps no state: the owner holds
 * showPrimaryCanvas and is told of each press.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { bySlot } from '../layout/bySlot.ts'

export interface SecondaryHeaderProps extends BaseProps {
  /** Parts with a `layoutRole` of `SecondaryHeader.LAYOUT`. */
  children?: ReactNode
  /**
   * Only adds a class: the header and its parts stay mounted.
   */
  hidden?: boolean
  wrapperCls?: string
  /** Shows the icon that opens the panel at the page's side. */
  hasOffCanvasPrimary?: boolean
  /**
   * Whether that panel is open now. The owner must change it after a press, or the next press asks
   * for the same again.
   */
  showPrimaryCanvas?: boolean
  /**
   * Gets the state that is wanted, so true while the panel is closed. The result isn't waited for.
   */
  onNavIconDidClick?: (show: boolean) => unknown
}

/** The bar at the top of a page: logo, title and actions. */
export class SecondaryHeader extends BaseComponent<SecondaryHeaderProps> {
  static readonly LAYOUT = { LOGO: 'LOGO', TITLE: 'TITLE', PRIMARY: 'PRIMARY', SECONDARY: 'SECONDARY' } as const
  static override readonly defaultProps: SecondaryHeaderProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    hasOffCanvasPrimary: false,
    showPrimaryCanvas: false,
    onNavIconDidClick: () => Promise.resolve(),
  }

  override render(): ReactNode {
    const { hidden, wrapperCls, hasOffCanvasPrimary, showPrimaryCanvas, onNavIconDidClick } = this.props
    // Each place holds a list. Of LOGO and TITLE only the first is drawn, and a second one is
    // silently dropped; SECONDARY and PRIMARY are drawn whole.
    const { LOGO, TITLE, PRIMARY, SECONDARY } = bySlot(this.props.children, SecondaryHeader.LAYOUT)
    return (
      <header className={clsx(hidden && 'hidden', wrapperCls, 'header-container secondary')}>
        {hasOffCanvasPrimary && (
          <div className="nav-icon-ctr">
            <button
              type="button"
              className="button navicon"
              aria-label={lang.core.header.menu}
              aria-expanded={showPrimaryCanvas}
              onClick={() => onNavIconDidClick?.(!showPrimaryCanvas)}
            >
              <span className="p-icon-navicon" />
            </button>
          </div>
        )}
        {LOGO[0]}
        <div className="action-container">
          {SECONDARY}
          {TITLE[0]}
          {PRIMARY}
        </div>
      </header>
    )
  }
}
