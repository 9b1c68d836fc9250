import clsx from 'clsx'
import { type MouseEvent, useState } from 'react'
import { SEPARATOR } from './MenuItemFilter.ts'

/** An entry of a dropdown; a text of "-" parts the entries. */
export interface DropdownOption {
  key?: string
  id?: string
  text?: string
  icon?: string
  /** What the receiver of the choice goes by. */
  action?: unknown
  /** A title row that can't be chosen. */
  header?: boolean
  shortcut?: string
  tooltip?: string
  /** The icon says it all; the text is only for those who can't see it. */
  optionalText?: boolean
  enabled?: (context: never) => unknown
  handler?: unknown
  /** Further attributes of its button, by name. */
  trackingMetadata?: Record<string, string>
  children?: DropdownOption[]
}

export interface DropdownOptionsProps {
  className?: string
  options: DropdownOption[]
  context?: unknown
  onSelect: (option: DropdownOption, event: MouseEvent<HTMLElement>) => void
}

/** The entries of a dropdown. Sub-menus unfold in place, where a finger finds them. */
export function DropdownOptions({ className, options, context, onSelect }: DropdownOptionsProps) {
  return (
    <div className={clsx('dropdown-menu-list', className)} role="menu">
      {options.map((option, index) => (
        <Option key={option.key ?? index} option={option} context={context} onSelect={onSelect} />
      ))}
    </div>
  )
}

interface OptionProps extends Pick<DropdownOptionsProps, 'context' | 'onSelect'> {
  option: DropdownOption
}

function Option({ option, context, onSelect }: OptionProps) {
  const [isOpen, setOpen] = useState(false)
  const { text, icon, id, tooltip, shortcut, optionalText, children } = option
  if (text === SEPARATOR) return <hr className="divider" />
  if (option.header) {
    return (
      <div role="presentation" className="dropdown-header">
        {text}
      </div>
    )
  }
  const isDisabled = option.enabled?.(context as never) === false
  const handleClick = (event: MouseEvent<HTMLElement>) => {
    if (isDisabled) return
    if (children) setOpen(!isOpen)
    else onSelect(option, event)
  }
  return (
    <>
      <button
        type="button"
        role="menuitem"
        tabIndex={-1}
        id={id}
        className={clsx('list-item', isDisabled && 'is-disabled')}
        title={tooltip}
        {...option.trackingMetadata}
        aria-disabled={isDisabled || undefined}
        aria-expanded={children && isOpen}
        // Whoever writes in an editor goes on writing after a choice.
        onMouseDown={(event) => event.preventDefault()}
        onClick={handleClick}
      >
        {icon && <span className={icon} />}
        <span className={clsx('ov-grow', optionalText && 'ov-hidden-label')}>{text}</span>
        {shortcut && <kbd className="ov-shortcut">{shortcut}</kbd>}
        {children && <span className={isOpen ? 'p-icon-caret-up' : 'p-icon-caret-down'} />}
      </button>
      {children && isOpen && (
        <DropdownOptions className="mod-submenu" options={children} context={context} onSelect={onSelect} />
      )}
    </>
  )
}
