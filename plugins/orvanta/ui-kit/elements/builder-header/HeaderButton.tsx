import { Button, type ButtonType } from '../buttons/Button.tsx'

interface HeaderButtonProps {
  text: string
  icon: string
  buttonType?: ButtonType
  action: () => unknown
}

/** Shows only its icon where the header is narrow. */
export function HeaderButton({ buttonType = 3, ...props }: HeaderButtonProps) {
  return <Button wrapperCls="ov-builder-header__action" tooltip={props.text} buttonType={buttonType} {...props} />
}
