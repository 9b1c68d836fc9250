/*
 * Provides the menus for paragraph format, font size and the two colours. Each command works in
 * two passes: the toolbar runs it without a value, which opens the menu, and the menu's choice
 * runs it again with the value to apply. The faces and the marked entries are read from the editor
 * state, so they follow the selection.
 */
import type { EditorState } from 'prosemirror-state'
import { lang } from '#foundation/locale/lang.ts'
import { ColorPalette } from '../../../controls/ColorPalette.tsx'
import { getBlockType, HEADINGS, setBlockType } from '../../core/blockTypes.ts'
import { currentMarks, setInlineStyle } from '../../core/inlineStyles.ts'
import { BLOCK_TYPE, type BlockType } from '../../core/styleNames.ts'
import { choose, MenuEntries } from '../FloatingMenu.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlCommand, HtmlEditorPlugin } from '../types.ts'
import { item } from './basics.ts'

/**
 * What the toolbar hands to each of the menus below.
 */
interface MenuProps {
  editor: HtmlEditor
}

const FORMATS = [BLOCK_TYPE.UNSTYLED, ...HEADINGS, BLOCK_TYPE.CODE]
const FONT_SIZES = [8, 9, 10, 11, 12, 14, 16, 18, 20, 22, 24, 26, 28, 36, 48, 72]

/** Without a value the command opens its item's menu, which runs it again with one. */
export const withMenu = (name: string, apply: (state: EditorState, value: string) => EditorState): HtmlCommand => ({
  // Only undefined opens the menu. An empty string is a value like others, and the menus use it
  // for the default size and the automatic colour.
  exec: (editor, value) => (value === undefined ? editor.frame.showMenu(name) : apply(editor.state, value)),
})

/**
 * The first name is that of the toolbar item whose menu opens, the second that of the style to
 * set.
 */
const customStyle = (name: string, property: string) =>
  withMenu(name, (state, value) => setInlineStyle(state, property, value))

/** Paragraph formats, sizes and colours. */
export const formats: HtmlEditorPlugin = {
  name: 'formats',
  commands: {
    format: withMenu('Format', (state, type) => setBlockType(state, type as BlockType)),
    fontSize: customStyle('FontSize', 'font-size'),
    textColor: customStyle('TextColor', 'color'),
    bgColor: customStyle('BGColor', 'background-color'),
  },
  items: {
    Format: { ...item('Format', '', 'format'), face: (state) => formatName(getBlockType(state)), Menu: FormatMenu },
    FontSize: {
      ...item('FontSize', '', 'fontSize'),
      // A size of "14px" shows as 14; without a size the tool's name stands in.
      face: (state) => styleValue(state, 'font-size').replace('px', '') || lang.elementEditor.htmlTools.FontSize,
      Menu: FontSizeMenu,
    },
    TextColor: { ...item('TextColor', 'text-color', 'textColor'), Menu: TextColorMenu },
    BGColor: { ...item('BGColor', 'highlighter', 'bgColor'), Menu: BackgroundMenu },
  },
}

function styleValue(state: EditorState, property: string): string {
  // The marks carry the names of the CSS properties, so one lookup serves size and both colours.
  // No such mark gives an empty string, which the size menu matches with its default entry.
  return currentMarks(state).find((mark) => mark.type.name === property)?.attrs.value ?? ''
}

function formatName(type: BlockType): string {
  const { heading, paragraph, preformatted } = lang.elementEditor.html.format
  // The number comes from the place in HEADINGS: the first heading puts 1 into the pattern, the
  // second puts 2. A type that is neither a heading nor code is called a paragraph.
  if (HEADINGS.includes(type)) return heading.replace('{0}', String(HEADINGS.indexOf(type) + 1))
  return type === BLOCK_TYPE.CODE ? preformatted : paragraph
}

function FormatMenu({ editor }: MenuProps) {
  const entries = FORMATS.map((type) => ({
    key: type,
    label: formatName(type),
    isChosen: getBlockType(editor.state) === type,
    onSelect: () => choose(editor, 'format', type),
  }))
  return <MenuEntries entries={entries} />
}

function FontSizeMenu({ editor }: MenuProps) {
  // The empty first entry parses to NaN and so gets the default label; "14px" parses to 14, while
  // its key and value keep the unit, as the comparison with the current style needs.
  const entries = ['', ...FONT_SIZES.map((size) => `${size}px`)].map((size) => ({
    key: size,
    label: Number.parseInt(size, 10) || lang.elementEditor.html.defaultSize,
    isChosen: styleValue(editor.state, 'font-size') === size,
    onSelect: () => choose(editor, 'fontSize', size),
  }))
  return <MenuEntries entries={entries} />
}

function TextColorMenu({ editor }: MenuProps) {
  return <ColorMenu editor={editor} command="textColor" property="color" />
}

function BackgroundMenu({ editor }: MenuProps) {
  return <ColorMenu editor={editor} command="bgColor" property="background-color" />
}

/**
 * The command is what a choice runs, and the property is where the present colour is read; the two
 * must belong together or the palette would mark the wrong colour.
 */
function ColorMenu({ editor, command, property }: MenuProps & { command: string; property: string }) {
  // An empty value stands for no colour of its own.
  const automatic = (
    <button type="button" className="ov-button button-tertiary mod-full" onClick={() => choose(editor, command, '')}>
      {lang.elementEditor.html.automaticColor}
    </button>
  )
  return (
    <ColorPalette
      selectedColor={styleValue(editor.state, property)}
      toolsPrimary={automatic}
      onColorDidClick={(color) => choose(editor, command, color)}
    />
  )
}
