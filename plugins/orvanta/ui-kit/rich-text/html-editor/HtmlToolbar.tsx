/*
 * Draws the toolbar groups and, under an open item, its menu. Nothing is kept here: enabled,
 * pressed and open are read from the editor and its frame at each drawing, so a change shows only
 * when the toolbar is drawn again. A press runs the item's command, and the menu appears once
 * `frame.openItem` holds the item's name.
 */
import clsx from 'clsx'
import { useRef } from 'react'
import { ToolButton } from '../editor/ToolButton.tsx'
import { FloatingMenu } from './FloatingMenu.tsx'
import type { HtmlEditor } from './HtmlEditor.ts'
import type { ToolbarItem } from './types.ts'

/** The configured items, as far as the editor's plug-ins bring them. */
export function HtmlToolbar({ editor }: { editor: HtmlEditor }) {
  const items: Record<string, ToolbarItem> = Object.assign({}, ...editor.plugins.map((plugin) => plugin.items))
  return (
    <div className="text-editor-toolbar">
      {editor.config.toolbar?.map((group, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a group has nothing but its place
        <div key={position} className="toolbar-group">
          {group.map((name) => items[name] && <Item key={name} editor={editor} name={name} item={items[name]} />)}
        </div>
      ))}
    </div>
  )
}

function Item({ editor, name, item }: { editor: HtmlEditor; name: string; item: ToolbarItem }) {
  const button = useRef<HTMLButtonElement>(null)
  const { label, command, iconCls, face, Menu } = item
  // A command that no plug-in brings leaves both undefined, which draws the button disabled.
  const { isEnabled, isOn } = editor.getCommand(command) ?? {}
  const isOpen = editor.frame.openItem === name
  const isByKeyboard = button.current !== null && document.activeElement === button.current

  const handlePress = () => {
    if (isOpen) return editor.frame.showMenu(undefined)
    // With a menu and the focus on the button, the focus stays there, so the next drawing sees
    // keyboard use and lets the menu take the focus. Otherwise it goes to the text before the
    // command runs.
    if (!Menu || document.activeElement !== button.current) editor.focus()
    editor.execCommand(command)
  }
  const handleClose = () => {
    // Closing removes the focused element if it is in the menu, so the button takes the focus
    // first. Focus elsewhere is left alone.
    if (button.current?.nextElementSibling?.contains(document.activeElement)) button.current.focus()
    editor.frame.showMenu(undefined)
  }
  return (
    <>
      <ToolButton
        ref={button}
        buttonText={label()}
        iconCls={iconCls}
        wrapperCls={clsx(face && 'mod-words', `mod-${command}`)}
        selected={isOn}
        expanded={Menu && isOpen}
        disabled={!isEnabled}
        repeats={command === 'undo' || command === 'redo'}
        words={face?.(editor.state)}
        onPress={handlePress}
      />
      {Menu && isOpen && (
        <FloatingMenu
          anchor={() => button.current!.getBoundingClientRect()}
          opener={button.current}
          focusFirst={isByKeyboard}
          onClose={handleClose}
        >
          <Menu editor={editor} />
        </FloatingMenu>
      )}
    </>
  )
}
