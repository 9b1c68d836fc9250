/*
 * A toolbar button that opens the formula dialog, filled with the selected formula if there is one
 * and otherwise empty. The LaTeX that comes back is put into the current state by insertMath and
 * passed on. While the dialog is open the button is disabled, so it can't be pressed again.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { insertMath, selectedFormula } from '../core/insertMath.ts'
import { FormulaDialog } from '../math/FormulaDialog.tsx'
import { ToolButton, type ToolLook, type ToolProps } from './ToolButton.tsx'

/** Inserts a formula. One that was selected with the arrow keys is edited. */
export function TextFormula({ editorState, onChange, disabled, ...look }: ToolProps & ToolLook) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <ToolButton
        iconCls="p-icon-qt-math-formula"
        buttonText={lang.elementEditor.tools.TextFormula}
        {...look}
        disabled={disabled || isOpen}
        onPress={() => setOpen(true)}
      />
      {isOpen && (
        <FormulaDialog
          content={selectedFormula(editorState)?.formula}
          onClose={() => setOpen(false)}
          onInsert={(latex) => onChange(insertMath(editorState, latex))}
        />
      )}
    </>
  )
}
