/*
 * Defines the everyday toolbar commands and the small factories that build them. Each factory
 * returns a command whose exec computes a new editor state from the present one, and whose isOn or
 * canRun reads the state to tell how the button should look. Items refer to commands by name, so a
 * name in one table has to match a key in the other. Other plugins build their toolbar entries
 * with the same item helper.
 */
import { redo, undo } from 'prosemirror-history'
import type { Command, EditorState } from 'prosemirror-state'
import { lang } from '#foundation/locale/lang.ts'
import { applyCommand } from '../../core/applyCommand.ts'
import { getBlockStyle, setBlockData } from '../../core/blockStyles.ts'
import { getBlockType, toggleBlockType } from '../../core/blockTypes.ts'
import { currentStyles, toggleInlineStyle } from '../../core/inlineStyles.ts'
import { BLOCK_TYPE } from '../../core/styleNames.ts'
import type { HtmlCommand, HtmlEditorPlugin, ToolbarItem } from '../types.ts'

/**
 * Without a dispatch function a ProseMirror command only reports whether it could run, so canRun
 * changes nothing.
 */
export const fromCommand = (command: Command): HtmlCommand => ({
  exec: ({ state }) => applyCommand(state, command),
  canRun: ({ state }) => command(state),
})

/**
 * The name must be one that currentStyles reports, or the button would never show as on.
 */
const style = (name: string): HtmlCommand => ({
  exec: ({ state }) => toggleInlineStyle(state, name, true),
  isOn: (state) => currentStyles(state).has(name),
})

/**
 * It is on when the block type of the selection is this list type, the same type that exec
 * toggles.
 */
const list = (type: string): HtmlCommand => ({
  exec: ({ state }) => toggleBlockType(state, type),
  isOn: (state) => getBlockType(state) === type,
})

/** Pressed again, it takes the alignment away. */
function alignment(side: string): HtmlCommand {
  const isOn = (state: EditorState) => getBlockStyle(state, 'text-align') === side
  return {
    // Each block keeps its other data. isOn looks at the state from before the change, so the
    // answer is the same for each block: with "center" on, pressing centre writes an empty string,
    // and pressing right writes "right".
    exec: ({ state }) => setBlockData(state, (own) => ({ ...own, 'text-align': isOn(state) ? '' : side })),
    isOn,
  }
}

/**
 * Where both groups have a key, the one from htmlTools wins.
 */
const texts = () => ({ ...lang.elementEditor.tools, ...lang.elementEditor.htmlTools })

/**
 * The label is a function, so the text is looked up when it is asked for and not when the module
 * loads. An empty icon gives an empty class instead of a bare prefix.
 */
export const item = (text: keyof ReturnType<typeof texts>, icon: string, command: string): ToolbarItem => ({
  label: () => texts()[text],
  iconCls: icon && `p-icon-${icon}`,
  command,
})

/** Emphasis, lists, alignment and undo. */
export const basics: HtmlEditorPlugin = {
  name: 'basics',
  commands: {
    bold: style('BOLD'),
    italic: style('ITALIC'),
    underline: style('UNDERLINE'),
    strike: style('STRIKETHROUGH'),
    bulletedlist: list(BLOCK_TYPE.UNORDERED_LIST_ITEM),
    numberedlist: list(BLOCK_TYPE.ORDERED_LIST_ITEM),
    justifyleft: alignment('left'),
    justifycenter: alignment('center'),
    justifyright: alignment('right'),
    undo: fromCommand(undo),
    redo: fromCommand(redo),
  },
  items: {
    Bold: item('TextBold', 'bold', 'bold'),
    Italic: item('TextItalic', 'italic', 'italic'),
    Underline: item('TextUnderline', 'underline', 'underline'),
    StrikeThrough: item('StrikeThrough', 'strikethrough', 'strike'),
    BulletedList: item('BulletList', 'list-ul', 'bulletedlist'),
    NumberedList: item('NumberList', 'list-ol', 'numberedlist'),
    JustifyLeft: item('JustifyLeft', 'text-align-left', 'justifyleft'),
    JustifyCenter: item('JustifyCenter', 'text-align-center', 'justifycenter'),
    JustifyRight: item('JustifyRight', 'text-align-right', 'justifyright'),
    Undo: item('Undo', 'undo', 'undo'),
    Redo: item('Redo', 'redo', 'redo'),
  },
}
