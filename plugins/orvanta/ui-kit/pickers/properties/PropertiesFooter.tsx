// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { Button, type ButtonProps } from '../../elements/buttons/Button.tsx'

export interface PropertiesFooterProps {
  wrapperCls?: string
  onCancelDidClick?: ButtonProps['action']
  onSaveDidClick?: ButtonProps['action']
}

/** Inside a form "Save" also submits it. */
export function PropertiesFooter({ wrapperCls, onCancelDidClick, onSaveDidClick }: PropertiesFooterProps) {
  return (
    <div className={clsx('ov-modal__footer', wrapperCls)}>
      <Button text={lang.elementEditor.html.cancel} action={onCancelDidClick} />
      <Button buttonType={1} type="submit" text={lang.builder.save.save} action={onSaveDidClick} />
    </div>
  )
}
