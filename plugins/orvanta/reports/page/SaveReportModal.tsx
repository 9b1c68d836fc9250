/*
 * Asks for a name and hands it, trimmed, to the caller's onSave, which does the saving and answers
 * whether it worked. Only the answer true closes the dialog. After false it stays open with the
 * typed name, and the button can be pressed again.
 */
import { type FormEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LONGEST_REPORT_NAME } from '#tenant-server/contract/reports.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ModalLayout } from '#ui-kit/modals/ModalLayout.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'

interface SaveReportModalProps {
  /** Whether it was saved. If not, the dialog stays with its name. */
  onSave: (name: string) => Promise<boolean>
  onClose: () => void
}

export function SaveReportModal({ onSave, onClose }: SaveReportModalProps) {
  const texts = lang.report.header.saveReportModal
  const [name, setName] = useState('')
  // Stays true from the first submit on, so an untouched form shows no error for its empty name.
  const [wasSent, setSent] = useState(false)
  const [isBusy, setBusy] = useState(false)
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    setSent(true)
    // Stops a second submit while the first is under way, and a name of blanks alone. setSent has
    // to come before this, or the missing name would never be reported.
    if (isBusy || !name.trim()) return
    setBusy(true)
    // onSave must answer false for a failure instead of rejecting, as a rejection would skip the
    // line that ends the busy state.
    if (await onSave(name.trim())) onClose()
    setBusy(false)
  }
  return (
    <OVAriaModal active titleText={texts.title} initialFocus="input" underlayClickExits={false} onExit={onClose}>
      <form onSubmit={handleSubmit}>
        <ModalLayout
          Header={<h2>{texts.title}</h2>}
          Body={
            <div className="ov-modal-layout__body-inner">
              <TextField
                label={texts.name}
                hint={texts.hint}
                error={wasSent && !name.trim() ? texts.nameMissing : undefined}
                maxLength={LONGEST_REPORT_NAME}
                value={name}
                onChange={setName}
              />
            </div>
          }
          Footer={
            <div className="ov-modal-layout__footer-actions">
              <Button text={lang.elementModal.cancelLabel} action={onClose} />
              <Button buttonType={1} type="submit" text={lang.report.header.save} isLoading={isBusy} />
            </div>
          }
        />
      </form>
    </OVAriaModal>
  )
}
