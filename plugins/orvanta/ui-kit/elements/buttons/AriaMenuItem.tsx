import clsx from 'clsx'
import { memo } from 'react'

export interface AriaMenuItemProps {
  text: string
  icon?: string
  disabled?: boolean
  handler?: () => unknown
}

/** One entry of a menu button; the menu around it handles the keyboard. */
export const AriaMenuItem = memo(function AriaMenuItem({ text, icon = '', disabled, handler }: AriaMenuItemProps) {
  return (
    // biome-ignore lint/a11y: the menu turns Enter and Space into clicks, and pages style these entries as links
    <a
      className={clsx('AriaMenuButton-menuItem__link list-item', disabled && 'mod-disabled is-disabled')}
      role="button"
      tabIndex={0}
      aria-disabled={disabled || undefined}
      // biome-ignore lint/a11y/useValidAnchor: as above
      onClick={disabled ? undefined : () => handler?.()}
    >
      <span className="ov-grow">{text}</span>
      {icon && <span className={icon} />}
    </a>
  )
})
