import clsx from 'clsx'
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
      <Button text="Cancel" action={onCancelDidClick} />
      <Button buttonType={1} type="submit" text="Save" action={onSaveDidClick} />
    </div>
  )
}
