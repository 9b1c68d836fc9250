/*
 * Draws an icon button whose only text is its tooltip, and calls onClose without passing on any
 * event.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../elements/buttons/Button.tsx'

/** The cross in a window's corner. */
export function CloseButton({ onClose }: { onClose: () => unknown }) {
  return (
    <Button
      buttonType={3}
      icon="p-icon-times"
      wrapperCls="ov-modal__close mod-icon"
      tooltip={lang.elementModal.closeLabel}
      action={() => onClose()}
    />
  )
}
