/*
 * Sets up the rich-text editor for question text and holds the toolbar groups, of which the basic
 * ones are also used by the passage editor.
 */
import { Editor, type RichTextEditorProps } from '#ui-kit/rich-text/editor/Editor.ts'
import {
  TextBold,
  TextBulletList,
  TextItalic,
  TextNumberList,
  TextUnderline,
} from '#ui-kit/rich-text/editor/styleTools.tsx'
import { TextFormula } from '#ui-kit/rich-text/editor/TextFormula.tsx'

export const TEXT_TOOLS = [
  [TextBold, TextItalic, TextUnderline],
  [TextBulletList, TextNumberList],
]

export const INSTRUCTION_TOOLS = [...TEXT_TOOLS, [TextFormula]]

/** Edits the text of a question. */
export function InstructionEditor(props: RichTextEditorProps) {
  // What stands after the spread can't be overridden by a caller; `fireChangeOnBlur`, before it,
  // can be switched off.
  return <Editor fireChangeOnBlur {...props} tools={INSTRUCTION_TOOLS} toolbarCls="instruction-editor-toolbar" />
}
