import { Editor, type RichTextEditorProps } from '#ui-kit/rich-text/editor/Editor.ts'
import { TextBold, TextItalic, TextUnderline } from '#ui-kit/rich-text/editor/styleTools.tsx'
import { TextFormula } from '#ui-kit/rich-text/editor/TextFormula.tsx'

const OPTION_TOOLS = [[TextBold, TextItalic, TextUnderline], [TextFormula]]
const MATH_TOOLS = [[TextFormula]]

/** Edits an option, a row or a heading. It reports every change at once, so that saving never misses a word. */
export function OptionEditor(props: RichTextEditorProps) {
  return <Editor updateWithForce {...props} tools={OPTION_TOOLS} toolbarCls="option-editor-toolbar" />
}

export function MathEditor(props: RichTextEditorProps) {
  return <Editor isOneLine {...props} tools={MATH_TOOLS} toolbarCls="math-editor-toolbar" />
}
