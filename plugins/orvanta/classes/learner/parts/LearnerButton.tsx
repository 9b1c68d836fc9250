import clsx from 'clsx'
import { Button, type ButtonProps, type ButtonType } from '#ui-kit/elements/buttons/Button.tsx'

export interface LearnerButtonProps extends Omit<ButtonProps, 'type' | 'buttonType' | 'mod'> {
  type?: ButtonType
  htmlType?: ButtonProps['type']
  style?: ButtonProps['mod']
}

/** The kit's button, under the names that the learners' views use for its looks. */
export function LearnerButton({ type, htmlType, style, ...props }: LearnerButtonProps) {
  return <Button {...props} buttonType={type} type={htmlType} mod={style} />
}

export interface LearnerHeaderButtonProps extends LearnerButtonProps {
  buttonCls?: string
  hidden?: boolean
  /** Read by the header around it. */
  layoutRole?: string
}

export function LearnerHeaderButton({
  wrapperCls,
  buttonCls,
  hidden,
  layoutRole: _,
  ...props
}: LearnerHeaderButtonProps) {
  return (
    <span className={wrapperCls} hidden={hidden}>
      <LearnerButton {...props} type={3} wrapperCls={clsx('button', buttonCls, 'light')} />
    </span>
  )
}
