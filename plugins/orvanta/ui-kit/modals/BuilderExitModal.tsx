/*
 * Draws the question with its answers as buttons in an OVAriaModal. It keeps no state and doesn't
 * close itself: each button only calls its callback, and the owner hides the modal through
 * isActive.
 */
import { memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../elements/buttons/Button.tsx'
import { ModalLayout } from './ModalLayout.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'

export interface BuilderExitModalProps {
  isActive?: boolean
  /**
   * Decides alone whether the button is drawn. Unlike with onSave, a missing onSaveAs doesn't take
   * the button away, and pressing it then does nothing.
   */
  isSaveAsVisible?: boolean
  /** What is asked, where it isn't just whether to save. */
  header?: string
  body?: string
  /** Not offered without. */
  onSave?: () => unknown
  onSaveAs?: () => unknown
  onDontSave?: () => unknown
  /**
   * Called by the cancel button and also when OVAriaModal reports an exit, so both mean staying in
   * the builder.
   */
  onCancel?: () => unknown
}

/** The builders' question before they are left with unsaved changes. */
export const BuilderExitModal = memo(function BuilderExitModal({
  isActive = false,
  isSaveAsVisible = false,
  header = lang.elementBuilderHeader.builderExitModal.header,
  body = lang.elementBuilderHeader.builderExitModal.body,
  onSave,
  onSaveAs,
  onDontSave,
  onCancel,
}: BuilderExitModalProps) {
  // Read while drawing, as are the defaults of header and body, so texts that were put into lang
  // after the import still count.
  const { title, buttons } = lang.elementBuilderHeader.builderExitModal
  return (
    <OVAriaModal active={isActive} wrapperCls="builder-exit-modal" titleText={title} onExit={onCancel}>
      <ModalLayout
        Header={<h2>{header}</h2>}
        Body={<div className="ov-modal-layout__body-inner">{body}</div>}
        Footer={
          <div className="ov-modal-layout__footer-actions">
            <Button text={buttons.cancel} action={() => onCancel?.()} />
            <Button wrapperCls="caution" text={buttons.dontSave} action={() => onDontSave?.()} />
            {isSaveAsVisible && <Button text={buttons.saveAs} action={() => onSaveAs?.()} />}
            {onSave && <Button buttonType={1} text={buttons.save} action={() => onSave()} />}
          </div>
        }
      />
    </OVAriaModal>
  )
})
