/*
 * Wraps the shared rich-text editor for passages, adding indenting and formulas to the basic text
 * tools.
 */
import { Editor, type RichTextEditorProps } from '#ui-kit/rich-text/editor/Editor.ts'
import { RichTextIndent } from '#ui-kit/rich-text/editor/styleTools.tsx'
import { TextFormula } from '#ui-kit/rich-text/editor/TextFormula.tsx'
import { TEXT_TOOLS } from './InstructionEditor.tsx'

const TOOLS = [...TEXT_TOOLS, [RichTextIndent], [TextFormula]]

/** Edits, or with `readOnly` shows, the text of a passage. */
export function PassageEditor(props: RichTextEditorProps) {
  // The spread comes first, so a caller can't replace the tools or hide the toolbar.
  return <Editor {...props} tools={TOOLS} alwaysShowToolbar toolbarCls="passage-editor-toolbar" />
}
