import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { OVAriaModal } from '../../modals/OVAriaModal.tsx'

interface FormulaDialogProps {
  content?: string
  /** Before `onInsert` too. */
  onClose: () => void
  onInsert: (latex: string) => void
}

const loadFormulaEditor = () => import('./FormulaEditor.tsx')

/** The formula editor over the page, for as long as its owner draws it. */
export function FormulaDialog({ content, onClose, onInsert }: FormulaDialogProps) {
  const handleInsert = (latex: string) => {
    onClose()
    onInsert(latex)
  }
  return (
    <OVAriaModal active wrapperCls="ov-formula-modal" titleText={lang.elementEditor.tools.TextFormula} onExit={onClose}>
      <Bundle load={loadFormulaEditor} props={{ content, onCancel: onClose, onInsert: handleInsert }} />
    </OVAriaModal>
  )
}
