/*
 * Collects a reason in a text field and passes it to `onSubmit`, showing an error in the field
 * when it is blank or the sending fails. The dialog doesn't close itself after a success; that is
 * up to its owner.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LONGEST_FLAG_REASON } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'

interface FlagDialogProps {
  /**
   * Must return a promise, whose rejection is shown as the error text and goes no further.
   */
  onSubmit: (reason: string) => Promise<unknown>
  onClose: () => unknown
}

/** Asks why a product shouldn't be offered. */
export function FlagDialog({ onSubmit, onClose }: FlagDialogProps) {
  const [reason, setReason] = useState('')
  const [error, setError] = useState<string>()
  const [isBusy, setBusy] = useState(false)
  const texts = lang.productPage.flag
  const handleSubmit = async () => {
    // A second press during sending is dropped, so one flag isn't sent twice.
    if (isBusy) return
    // Three spaces trim to nothing and are refused, but an accepted reason is sent as typed,
    // untrimmed.
    if (!reason.trim()) return setError(texts.reasonRequired)
    setBusy(true)
    // The rejection is caught here so that the next line runs either way and the button is freed.
    await onSubmit(reason).catch(() => setError(texts.error))
    setBusy(false)
  }
  return (
    <ModalWindow title={texts.link} onClose={onClose} isDirty={() => reason.trim() !== ''}>
      <ModalWindowBody wrapperCls="ov-product-dialog">
        <p>{texts.prompt}</p>
        <TextField
          isMultiline
          maxLength={LONGEST_FLAG_REASON}
          label={texts.reasonLbl}
          value={reason}
          error={error}
          onChange={setReason}
        />
      </ModalWindowBody>
      <ModalWindowFooter>
        <Button text={lang.elementModal.cancelLabel} action={() => onClose()} />
        <Button buttonType={1} text={texts.submit} isLoading={isBusy} action={handleSubmit} />
      </ModalWindowFooter>
    </ModalWindow>
  )
}
