/*
 * Sets the formula pad under a heading and remembers the latest LaTeX for its insert button. Each
 * edit goes into a ref and on to `onChange`; inserting hands over the value of the ref, which is
 * still the starting content if nothing was edited.
 */
import { useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { FORMULA_EDITOR_MODE } from './FORMULA_KEYS.ts'
import { FormulaPad } from './FormulaPad.tsx'

/** @public */
export const MODE = FORMULA_EDITOR_MODE

export interface FormulaEditorProps {
  /** LaTeX, perhaps inside a paragraph; read once. */
  content?: string
  onChange?: (latex: string) => unknown
  onCancel?: () => unknown
  onInsert?: (latex: string) => unknown
}

/** Writes one formula with a keypad. Its owner shows and closes it. */
export function FormulaEditor({ content, onChange, onCancel, onInsert }: FormulaEditorProps) {
  // The initialiser runs on the first render only, so later `content` is ignored. One paragraph's
  // tags are taken off: `<p>x^2</p>` becomes `x^2`.
  const [start] = useState(() =>
    String(content ?? '')
      .replace('<p>', '')
      .replace('</p>', ''),
  )
  // A ref is enough, as nothing drawn here depends on the edited text.
  const latex = useRef(start)
  const handleChange = (edited: string) => {
    latex.current = edited
    onChange?.(edited)
  }
  return (
    <div className="formula-editor">
      <header className="ov-modal-window__header">
        <h2>{lang.elementFormulaEditor.panelHeader}</h2>
      </header>
      <FormulaPad
        latex={start}
        onChange={handleChange}
        onCancel={() => onCancel?.()}
        onInsert={() => onInsert?.(latex.current)}
      />
    </div>
  )
}

/** @public */
export default FormulaEditor
