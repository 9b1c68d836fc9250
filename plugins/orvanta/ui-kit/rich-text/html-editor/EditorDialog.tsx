/*
 * Draws a modal form that ends by closing the overlay of the editor's frame. Submitting calls
 * `onApply` first, while Cancel and leaving the modal close without it. `Field` lays out one
 * labelled control in such a form.
 */
import type { FormEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { ModalWindowBody, ModalWindowFooter, ModalWindowHeader } from '../../modals/ModalWindow.tsx'
import { OVAriaModal } from '../../modals/OVAriaModal.tsx'
import type { HtmlEditor } from './HtmlEditor.ts'

interface EditorDialogProps {
  editor: HtmlEditor
  title: string
  /** The dialog stays if this gives false. */
  onApply: () => unknown
  /** Before Cancel and OK. */
  extraButton?: ReactNode
  children: ReactNode
}

/** The form of a table, a link or a picture. */
export function EditorDialog({ editor, title, onApply, extraButton, children }: EditorDialogProps) {
  // Goes through the frame, since the frame holds the dialog and also unlocks the editor's
  // selection.
  const close = () => editor.frame.closeOverlay()
  // Enter in an input and the OK button both come here. Without `preventDefault` the browser would
  // send the form and load a page.
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault()
    // Only a strict false keeps the dialog open, so an `onApply` that returns nothing closes it.
    if (onApply() !== false) close()
  }
  return (
    <OVAriaModal active titleText={title} initialFocus="input" underlayClickExits={false} onExit={close}>
      <form noValidate onSubmit={handleSubmit}>
        <ModalWindowHeader title={title} />
        <ModalWindowBody>{children}</ModalWindowBody>
        <ModalWindowFooter>
          {extraButton}
          <Button text={lang.elementEditor.html.cancel} action={close} />
          <Button buttonType={1} type="submit" text={lang.elementEditor.html.apply} />
        </ModalWindowFooter>
      </form>
    </OVAriaModal>
  )
}

/**
 * The label wraps its control, which ties the two together without an id; pass one control per
 * field.
 */
export function Field({ label, children }: { label: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the child
    <label className="form-row">
      <span className="field-title">{label}</span>
      {children}
    </label>
  )
}
