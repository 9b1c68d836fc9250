import clsx from 'clsx'
import type { ButtonHTMLAttributes } from 'react'

export interface ShellButtonProps {
  /** 1 stands out, 2 is the usual one, 3 is quiet; 0 has no look of its own. */
  type?: number
  /** Whole icon class, such as "p-icon-folder-open". */
  icon?: string
  style?: 'full' | 'stacked' | 'round' | ''
  text?: string
  tooltip?: string
  /** Shows that something is going on; only `disabled` keeps the button from being pressed. */
  isLoading?: boolean
  isLoadingSuccess?: boolean
  disabled?: boolean
  htmlType?: ButtonHTMLAttributes<HTMLButtonElement>['type']
  action?: () => unknown
  /** A quick second press counts too, as for the next page. */
  repeats?: boolean
  /** Escape presses it too. */
  isWayBack?: boolean
  wrapperCls?: string
}

const typeClasses = ['', 'button-primary', 'button-secondary', 'button-tertiary']

export function ShellButton({
  type = 2,
  icon = '',
  style = '',
  text = '',
  tooltip = '',
  isLoading = false,
  isLoadingSuccess = false,
  disabled = false,
  htmlType = 'button',
  action = () => {},
  repeats,
  isWayBack = false,
  wrapperCls = '',
}: ShellButtonProps) {
  return (
    <button
      type={htmlType}
      className={clsx(
        'button',
        typeClasses[type],
        icon,
        style && `mod-${style}`,
        isLoading && 'mod-loading',
        isLoadingSuccess && 'loading-success',
        wrapperCls,
      )}
      title={tooltip || undefined}
      data-tt={tooltip ? 'tooltip' : undefined}
      aria-label={text ? undefined : tooltip || undefined}
      aria-busy={isLoading || undefined}
      data-way-back={isWayBack || undefined}
      disabled={disabled}
      data-repeats={repeats}
      onClick={() => action()}
    >
      {isLoading && <span className="mod-loading-container" />}
      {text && <span>{text}</span>}
    </button>
  )
}
