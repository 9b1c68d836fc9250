import { lang } from '#foundation/locale/lang.ts'
import { Editor, type RichTextEditorProps } from '#ui-kit/rich-text/editor/Editor.ts'
import { TextBold, TextItalic, TextUnderline } from '#ui-kit/rich-text/editor/styleTools.tsx'
import { TextFormula } from '#ui-kit/rich-text/editor/TextFormula.tsx'
import type { ToolProps } from '#ui-kit/rich-text/editor/ToolButton.tsx'

const OPTION_TOOLS = [[TextBold, TextItalic, TextUnderline], [TextFormula]]
const MATH_TOOLS = [[InsertFormula]]

/** Edits an option, a row or a heading. It reports every change at once, so that saving never misses a word. */
export function OptionEditor(props: RichTextEditorProps) {
  return <Editor updateWithForce {...props} tools={OPTION_TOOLS} toolbarCls="option-editor-toolbar" />
}

export function MathEditor(props: RichTextEditorProps) {
  return <Editor alwaysShowToolbar keepsTyping {...props} tools={MATH_TOOLS} toolbarCls="math-editor-toolbar" />
}

/** Named as the question's hint calls it. */
function InsertFormula(props: ToolProps) {
  return <TextFormula {...props} buttonText={lang.assessmentQuestionMath.insertFormulaBtn} />
}
