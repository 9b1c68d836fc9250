import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'
import { pressByKey } from './pressByKey.ts'

export interface WheelItemProps {
  title?: string
  wrapperCls?: string
  wheelIcon?: string
  wheelContent?: ReactNode
  /** Shown as a badge when it is a number, 0 included. */
  iconCount?: number | false
  onWheelItemDidClick?: () => void
  listItemStyle?: CSSProperties
  IconRotationStyle?: CSSProperties
  loading?: boolean
}

/** One sector of the wheel's ring. */
export function WheelItem({
  title,
  wrapperCls,
  wheelIcon,
  wheelContent,
  iconCount,
  onWheelItemDidClick,
  listItemStyle,
  IconRotationStyle,
  loading = false,
}: WheelItemProps) {
  const hasCount = typeof iconCount === 'number'
  return (
    <li
      // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of things to do is a menu
      role="menuitem"
      tabIndex={0}
      title={title}
      // Else the badge or the dots alone would be its name.
      aria-label={hasCount ? `${title} ${iconCount}` : title}
      className={wrapperCls}
      style={listItemStyle}
      onClick={() => onWheelItemDidClick?.()}
      onKeyDown={pressByKey}
    >
      <span className={clsx('wheel-icon', wheelIcon)} style={IconRotationStyle}>
        {hasCount && <span className="icon-count">{iconCount}</span>}
        {loading && (
          <span className="wheel-item-loading">
            <span>.</span>
            <span>.</span>
            <span>.</span>
          </span>
        )}
        {wheelContent}
      </span>
    </li>
  )
}
