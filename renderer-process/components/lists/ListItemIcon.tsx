/*
 * Draws the icon of a list row, with an optional badge. The type in the config picks the frame
 * around the icon, and both known kinds share the same icon and badge elements, which are built
 * beforehand.
 */
import clsx from 'clsx'

/** Kinds of icon that a row may carry. */
export const ICON_TYPES = { BASIC: 'basic', RESOURCE: 'resource' } as const

export interface IconConfig {
  type?: (typeof ICON_TYPES)[keyof typeof ICON_TYPES]
  iconCls?: string
  /** Drawn in a badge, 0 too. */
  badgeContent?: string | number | null
}

export interface ListItemIconProps {
  config?: IconConfig
  wrapperCls?: string
}

export function ListItemIcon({ config: { type, iconCls, badgeContent } = {}, wrapperCls = '' }: ListItemIconProps) {
  const icon = <span className={iconCls} aria-hidden="true" />
  // A plain truth test would drop the badge for 0; this one leaves it out for undefined and null
  // alone.
  const badge = badgeContent !== undefined && badgeContent !== null && <span className="badge">{badgeContent}</span>
  switch (type) {
    case ICON_TYPES.BASIC:
      return (
        <div className={clsx('row-icon', wrapperCls)}>
          {icon}
          {badge}
        </div>
      )
    case ICON_TYPES.RESOURCE:
      return (
        <div className={clsx('row-icon mod-resource', wrapperCls)}>
          <div className="object-icon">{icon}</div>
          {badge}
        </div>
      )
    // A missing config or type ends here too, and then neither icon nor badge is drawn.
    default:
      return <div className={clsx('row-icon mod-error', wrapperCls)}>You didn't define a type!</div>
  }
}
