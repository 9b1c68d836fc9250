import clsx from 'clsx'
import { type FormEvent, type MouseEvent, memo, type ReactNode } from 'react'

export type ButtonType = 0 | 1 | 2 | 3 | 4

/** Style classes by kind: none, the one main action of a view, the usual button, and two quieter ones. */
export const BUTTON_KINDS: Record<ButtonType, string> = {
  0: '',
  1: 'ov-button button-primary',
  2: 'ov-button button-secondary',
  3: 'ov-button button-tertiary',
  4: 'ov-button button-quaternary',
}

const SHAPES: Record<string, string> = { stacked: 'mod-stacked', round: 'mod-round', full: 'mod-full' }

export interface ButtonProps {
  buttonType?: ButtonType
  text?: string
  /** Icon class, put on the button itself; the icon stands before the text. */
  icon?: string
  tooltip?: string
  mod?: 'stacked' | 'round' | 'full' | (string & {})
  alignLeft?: boolean
  alignRight?: boolean
  /** Shows that the act is under way; clicks are still reported. */
  isLoading?: boolean
  isLoadingSuccess?: boolean
  clickableWhenLoading?: boolean
  formFill?: boolean
  disableFocusStyles?: boolean
  useLinkStyles?: boolean
  wrapperCls?: string
  disabled?: boolean
  type?: 'button' | 'submit' | 'reset'
  tabindex?: number
  /** A quick second press counts too, as for the next page. */
  repeats?: boolean
  /** Of a button that opens something beside it. */
  'aria-expanded'?: boolean
  action?: (event: MouseEvent<HTMLButtonElement>) => unknown
  onClick?: (event: MouseEvent<HTMLButtonElement>) => unknown
  onSubmit?: (event: FormEvent<HTMLButtonElement>) => unknown
  children?: ReactNode
}

export const Button = memo(function Button({
  buttonType = 2,
  text = '',
  icon = '',
  tooltip = '',
  mod = '',
  alignLeft = false,
  alignRight = false,
  isLoading = false,
  isLoadingSuccess = false,
  clickableWhenLoading = false,
  formFill = false,
  disableFocusStyles = false,
  useLinkStyles = false,
  wrapperCls = '',
  disabled = false,
  type = 'button',
  tabindex = 0,
  repeats,
  'aria-expanded': isExpanded,
  action,
  onClick,
  onSubmit = (event) => event.preventDefault(),
  children,
}: ButtonProps) {
  const handleClick = (event: MouseEvent<HTMLButtonElement>) => {
    action?.(event)
    onClick?.(event)
  }
  return (
    <button
      type={type}
      className={clsx(
        BUTTON_KINDS[buttonType],
        icon,
        SHAPES[mod],
        isLoading && 'mod-loading',
        isLoadingSuccess && 'loading-success',
        !formFill && 'mod-no-form-fill',
        disableFocusStyles && 'mod-no-focus',
        clickableWhenLoading && 'mod-loading-clickable',
        useLinkStyles && 'mod-link-styles',
        alignLeft && 'mod-align-left',
        alignRight && 'mod-align-right',
        wrapperCls,
      )}
      disabled={disabled}
      title={tooltip || undefined}
      data-tt={tooltip ? 'tooltip' : undefined}
      aria-busy={isLoading || undefined}
      aria-expanded={isExpanded}
      tabIndex={tabindex}
      data-repeats={repeats}
      onClick={handleClick}
      onSubmit={onSubmit}
    >
      {isLoading && <span className="mod-loading-container" />}
      {text && <span className="ov-button__text">{text}</span>}
      {children}
    </button>
  )
})
