import clsx from 'clsx'
import { useEffect, useRef, useState } from 'react'
import { PopoverMenu, type PopoverMenuProps } from '../../elements/buttons/PopoverMenu.tsx'
import { placeDropdown } from '../../elements/buttons/placeDropdown.ts'
import { watchOutsidePresses } from '../../elements/buttons/watchPresses.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import type { MenuEntry } from './types.ts'

interface FloatingMenuProps extends Pick<PopoverMenuProps, 'anchor' | 'focusFirst' | 'onClose' | 'children'> {
  /** The button that opened it, and closes it itself. */
  opener?: Element | null
}

/** A menu of the editor: a press outside closes it, and one inside leaves the focus in the text. */
export function FloatingMenu({ opener, focusFirst, children, ...props }: FloatingMenuProps) {
  const box = useRef<HTMLDivElement>(null)
  const [focusesFirst] = useState(focusFirst)
  const { onClose } = props
  useEffect(
    () =>
      watchOutsidePresses(
        () => box.current,
        (target) => opener?.contains(target) || onClose(),
      ),
    [opener, onClose],
  )
  return (
    <PopoverMenu {...props} ref={box} place={placeDropdown} focusFirst={focusesFirst} className="ov-html-editor__menu">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is */}
      <div onMouseDown={(event) => event.preventDefault()}>{children}</div>
    </PopoverMenu>
  )
}

export function MenuEntries({ entries }: { entries: MenuEntry[] }) {
  return (
    <div role="menu" className="dropdown-menu-list">
      {entries.map(({ key, label, isChosen, isCaution, onSelect }) => (
        <div key={key} className={clsx(isChosen && 'selected')}>
          <button
            type="button"
            {...(isChosen === undefined ? { role: 'menuitem' } : { role: 'menuitemradio', 'aria-checked': isChosen })}
            tabIndex={-1}
            className={clsx('list-item', isCaution && 'caution')}
            onClick={onSelect}
          >
            {label}
          </button>
        </div>
      ))}
    </div>
  )
}

/** Ends the choice in a toolbar menu with a command. */
export function choose(editor: HtmlEditor, command: string, value?: string): void {
  editor.focus()
  editor.frame.showMenu(undefined)
  editor.execCommand(command, value)
}
