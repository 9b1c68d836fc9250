import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { EditorStateStore, type FocusedEditor } from '#lesson/stage/views/EditorStateStore.ts'
import { type EditorState, insertMath } from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { EquationEditorDialog } from '#ui-kit/rich-text/math/EquationEditorDialog.tsx'
import { selectedTexts } from './selectedTexts.ts'
import { TextToolItem } from './TextToolItem.tsx'

interface Errand {
  formula: string
  editor: FocusedEditor
  /** With the selection that the text had before the dialog took the focus. */
  state: EditorState
}

/** Inserts a formula into the text that is being edited, or replaces the one that was clicked. */
export class TextMath extends TextToolItem {
  static override toolName = 'TextMath'
  static override defaultProps = {
    ...TextToolItem.defaultProps,
    iconCls: 'p-icon-qt-math-formula',
    text: lang.tools.text.formula,
    hasModal: true,
  }

  private errand: Errand | undefined

  override componentDidMount(): void {
    super.componentDidMount()
    EditorStateStore.addFormulaListener(this.open)
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount()
    EditorStateStore.removeFormulaListener(this.open)
  }

  override handleButtonDidClick(): void {
    const [text] = selectedTexts(this.props.selectedComponents)
    // In a text box that is only selected, the formula goes to the end.
    if (!EditorStateStore.editingId) flushSync(() => EditorStateStore.editText(text?.id))
    this.open('')
  }

  override renderModal(): ReactNode {
    return (
      <EquationEditorDialog content={this.errand?.formula} onInsert={this.handleInsert} onClose={this.handleClose} />
    )
  }

  private open = (formula: string): void => {
    const editor = EditorStateStore.getFocusInstance()
    if (!editor || typeof formula !== 'string') return
    this.errand = { formula, editor, state: editor.editorState }
    this.toggleModal(true)
  }

  private handleInsert = (latex: string): void => {
    if (!this.errand) return
    const { editor, state } = this.errand
    const next = insertMath(state, latex)
    editor.handleExternalChange(next, true)
    EditorStateStore.updateState(next)
  }

  private handleClose = (): void => {
    this.errand = undefined
    this.toggleModal(false)
  }
}
