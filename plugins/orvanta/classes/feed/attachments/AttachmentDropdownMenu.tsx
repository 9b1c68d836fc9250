/*
 * Shows options as a dropdown menu, a single one as an icon button, and nothing at all if there
 * are none.
 */
import clsx from 'clsx'
import { ButtonDropdown } from '#ui-kit/elements/buttons/ButtonDropdown.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import type { MenuOption } from './attachmentActions.ts'

/** The menu behind three dots, of an attachment or of a post. What would stand in it alone is a button. */
export function AttachmentDropdownMenu({ label, options }: { label: string; options: readonly MenuOption[] }) {
  // `only` is just the first option until `others` proves empty. With no options it is undefined.
  const [only, ...others] = options
  if (!only) return null
  if (others.length === 0) return <IconButton icon={only.icon} label={only.text} onClick={only.action} />
  // The texts serve as React keys, so they must differ within one menu.
  return (
    <ButtonDropdown
      alignRight
      buttonType={3}
      icon="p-icon-ellipsis-v mod-icon"
      tooltip={label}
      menuItems={options.map((option) => <AttachmentDropdownMenuOption key={option.text} {...option} />)}
    />
  )
}

export function AttachmentDropdownMenuOption({
  action,
  icon = '',
  text = '',
  wrapperCls = 'attachment-dropdown-menu-option',
}: Partial<MenuOption> & { wrapperCls?: string }) {
  // `type="button"` keeps a click from submitting a form around the menu. The action is called
  // without the click event, and may be missing.
  return (
    <button type="button" className={clsx('list-item', wrapperCls)} onClick={() => action?.()}>
      <span className={icon} aria-hidden />
      {text}
    </button>
  )
}
