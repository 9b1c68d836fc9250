// Kept for its names: nothing in the product uses this file.

import { Editor, type RichTextEditorProps } from './Editor.ts'
import { TextBold, TextBulletList, TextItalic, TextNumberList, TextUnderline } from './styleTools.tsx'

const TOOLS = [
  [TextBold, TextItalic, TextUnderline],
  [TextNumberList, TextBulletList],
]

/** The editor inside a `FormEditor`. */
export default function FormEditorField(props: RichTextEditorProps) {
  return <Editor {...props} wrapperCls="ov-form-element__component" tools={TOOLS} />
}
