/*
 * Draws the sign with the product's name and a subtitle; the flags only add classes for the style
 * sheets.
 */
import clsx from 'clsx'
import './logo.css'

export interface LogoProps {
  isLight?: boolean
  /** The name below the sign instead of beside it. */
  isStacked?: boolean
  wrapperCls?: string
}

export function Logo({ isLight = false, isStacked = false, wrapperCls = '' }: LogoProps) {
  // The sign is hidden from screen readers, since the name follows as text.
  return (
    <div className={clsx('logo-container', wrapperCls, isLight && 'mod-color-light', isStacked && 'mod-stacked')}>
      <div className="logo-title">
        <span className="p-icon-logo-orvanta" aria-hidden="true" />
        Orvanta
      </div>
      <div className="logo-sub-title">Desktop</div>
    </div>
  )
}
