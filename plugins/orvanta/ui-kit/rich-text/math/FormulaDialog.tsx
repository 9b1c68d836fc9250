import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { OVAriaModal } from '../../modals/OVAriaModal.tsx'
import { FormulaEditor } from './FormulaEditor.tsx'

interface FormulaDialogProps {
  content?: string
  /** Before `onInsert` too. */
  onClose: () => void
  /** The dialog is gone, and the page can take the focus again. */
  onClosed?: () => void
  onInsert: (latex: string) => void
}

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
      <FormulaEditor content={content} onChange={handleChange} onCancel={close} onInsert={handleInsert} />
    </OVAriaModal>
  )
}
