/*
 * Offers two colour menus, outline and fill, that leave the document untouched. A toolbar command
 * only opens the menu of its item; picking a colour there closes the menu and fires an event on
 * the editor, so the effect is up to whoever listens for it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ColorPalette, PALETTE_COLORS } from '../../../controls/ColorPalette.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'

/**
 * These two take the places of the first two colours of the shared palette; the others follow from
 * index 2 in their own order.
 */
const COLORS = ['#ffffff', '#202020', ...PALETTE_COLORS.slice(2)]

/** Two palettes that change no text: the editor fires "outline" or "fill" with the chosen `color`. */
export const colorPicker: HtmlEditorPlugin = {
  name: 'colorPicker',
  commands: {
    outlineText: { exec: ({ frame }) => frame.showMenu('TextOutline') },
    fillText: { exec: ({ frame }) => frame.showMenu('TextFill') },
  },
  items: {
    TextOutline: {
      label: () => lang.elementEditor.htmlTools.TextOutline,
      command: 'outlineText',
      iconCls: 'p-icon-square-o',
      Menu: (props) => <Palette {...props} operation="outline" />,
    },
    TextFill: {
      label: () => lang.elementEditor.htmlTools.TextFill,
      command: 'fillText',
      iconCls: 'p-icon-square',
      Menu: (props) => <Palette {...props} operation="fill" />,
    },
  },
}

function Palette({ editor, operation }: { editor: HtmlEditor; operation: string }) {
  const applyColors = (color: string) => {
    editor.focus()
    editor.frame.showMenu(undefined)
    // The operation is itself the event name, so a pick in the fill menu fires "fill" with the
    // colour as its data.
    editor.fire(operation, { color })
  }
  return (
    <div className="tool-properties fill-color-container">
      <ColorPalette colors={COLORS} onColorDidClick={applyColors} />
    </div>
  )
}
