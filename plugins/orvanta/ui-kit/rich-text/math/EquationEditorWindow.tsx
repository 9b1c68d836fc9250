/*
 * Shows the formula pad in a modal and tells the outcome by events. Each edit in the field reaches
 * `handleEdit`, which keeps the current formula in `latex`, while `equationText` remains the
 * starting text; where the two differ, the modal counts as dirty. Inserting triggers "onSelected"
 * and then closes, which triggers "onClosed" and destroys the window. It starts hidden, until
 * `showDialog` is called.
 */
import { createRef, type ReactNode, type RefObject } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LegacyView } from '../../legacy/core/LegacyView.tsx'
import { OVAriaModal } from '../../modals/OVAriaModal.tsx'
import { FormulaPad } from './FormulaPad.tsx'
import type { MathFieldEditor } from './MathFieldEditor.tsx'
import type { MathKey } from './MathFieldInterface.ts'

export interface EquationEditorOptions {
  /** Shows the LaTeX below the field. */
  showLatex?: boolean
  equationText?: string
}

/** The formula window of the older screens. It serves one edit: "onSelected" hands over the `equation`. */
export class EquationEditorWindow extends LegacyView {
  /**
   * `declare` gives these a type without creating a field, so no field initialiser can overwrite
   * what `init` has set.
   */
  declare showLatex: boolean
  declare equationText: string
  declare latexPreview: string
  declare shiftKeyOn: boolean
  declare shiftKeyOff: boolean
  declare isOpen: boolean
  declare private latex: string
  declare private field: RefObject<MathFieldEditor | null>

  override init({ showLatex = false, equationText = '' }: EquationEditorOptions): void {
    super.init({ showLatex, shiftKeyOn: false, shiftKeyOff: true, isOpen: false })
    this.field = createRef()
    // This runs after `super.init`, because `handleEdit` reads `showLatex` to decide on the
    // preview.
    this.setEquationText(equationText)
  }

  /**
   * Sets the starting text and the current one to the same value, so the window counts as
   * unchanged afterwards.
   */
  setEquationText(text: string): void {
    this.set('equationText', text)
    this.handleEdit(text)
  }

  showDialog(): void {
    this.set('isOpen', true)
  }

  closeDialog(): void {
    // Listeners hear of the closing before the window is destroyed.
    this.trigger('onClosed')
    this.destroy()
  }

  insert(symbol: string): void {
    // Without a mounted field, nothing happens.
    this.field.current?.insertMath(symbol)
  }

  _onKeyDown(key: MathKey): void {
    this.field.current?.keystroke(key)
  }

  shiftKey(): void {
    // `shiftKeyOff` is kept as the opposite of `shiftKeyOn`. The first line needs its old value,
    // so the order matters: from off = true, on becomes true and then off becomes false.
    this.set('shiftKeyOn', this.shiftKeyOff)
    this.set('shiftKeyOff', !this.shiftKeyOff)
  }

  setLatexPreview(): void {
    this.set('latexPreview', this.latex)
  }

  onSelected(): void {
    this.trigger('onSelected', { equation: this.latex })
    this.closeDialog()
  }

  private handleEdit(latex: string): void {
    this.latex = latex
    if (this.showLatex) this.setLatexPreview()
  }

  override _tplContent(): ReactNode {
    return (
      <OVAriaModal
        active={this.isOpen}
        wrapperCls="equation-editor-window"
        titleText={lang.elementFormulaEditor.panelHeader}
        onExit={this.proxy(this.closeDialog)}
        isDirty={() => this.latex !== this.equationText}
      >
        <FormulaPad
          latex={this.equationText}
          fieldRef={this.field}
          caps={this.shiftKeyOn}
          onCapsToggle={this.proxy(this.shiftKey)}
          onChange={this.proxy(this.handleEdit)}
          onCancel={this.proxy(this.closeDialog)}
          onInsert={this.proxy(this.onSelected)}
        >
          {this.showLatex && (
            <p className="formula-editor__latex" dir="ltr">
              {lang.elementEditor.keys.latex} <code>{this.latexPreview}</code>
            </p>
          )}
        </FormulaPad>
      </OVAriaModal>
    )
  }
}
