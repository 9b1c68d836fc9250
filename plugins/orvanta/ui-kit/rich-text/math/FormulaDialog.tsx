import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { OVAriaModal } from '../../modals/OVAriaModal.tsx'
import { loadTypesetter } from './typesetter.ts'

interface FormulaDialogProps {
  content?: string
  /** Before `onInsert` too. */
  onClose: () => void
  /** The dialog is gone, and the page can take the focus again. */
  onClosed?: () => void
  onInsert: (latex: string) => void
}

/** With the typesetter, or the keys would begin as LaTeX. */
const loadFormulaEditor = async () => (await Promise.all([import('./FormulaEditor.tsx'), loadTypesetter()]))[0]

/** The formula editor over the page, for as long as its owner draws it. */
export function FormulaDialog({ content, onClose, onClosed, onInsert }: FormulaDialogProps) {
  const isEdited = useRef(false)
  const handleChange = (latex: string) => {
    isEdited.current = latex !== ''
  }
  const close = () => {
    flushSync(onClose)
    onClosed?.()
  }
  const handleInsert = (latex: string) => {
    close()
    onInsert(latex)
  }
  return (
    <OVAriaModal
      active
      wrapperCls="ov-formula-modal"
      titleText={lang.elementEditor.tools.TextFormula}
      onExit={close}
      isDirty={() => isEdited.current}
    >
      <Bundle
        load={loadFormulaEditor}
        props={{ content, onChange: handleChange, onCancel: close, onInsert: handleInsert }}
      />
    </OVAriaModal>
  )
}
