import clsx from 'clsx'
import { type ComponentType, PureComponent } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'
import type { OptionFields } from './options.ts'

export type ItemComponent = ComponentType<{ item: unknown }>

export interface ChoiceMessages {
  /** Name of the button that opens the list. */
  open?: string
  emptyList?: string
  emptyFilter?: string
  /** The offer to make an entry of the typed text. */
  createNew?: string
}

/** The settings that all choices share. */
export interface ChoiceProps extends OptionFields {
  id?: string
  className?: string
  data?: readonly unknown[]
  /** An item of `data` or its value; left out, the control keeps its own. */
  value?: unknown
  defaultValue?: unknown
  placeholder?: string
  disabled?: boolean
  readOnly?: boolean
  /** The list is on its way. */
  busy?: boolean
  /** False where `data` is the answer to what was typed already. */
  filter?: boolean
  messages?: ChoiceMessages
  itemComponent?: ItemComponent
  'aria-label'?: string
  'aria-labelledby'?: string
  onChange?: (value: unknown, control: Choice) => unknown
  onSelect?: (item: unknown) => unknown
  formOnChange?: FormOnChange
}

/** What a choice draws itself from. */
export type ChoiceViewProps<Props> = Omit<Props, 'onChange'> & { onChange: (value: unknown) => void }

/** What the element around a choice gets from the settings. */
export const frameProps = ({ className, disabled, ...props }: ChoiceProps) => ({
  'aria-label': props['aria-label'],
  'aria-labelledby': props['aria-labelledby'],
  className: clsx('ov-choice', className),
  isDisabled: disabled,
})

/** The base of the choices: each change goes to the page and to the form around the control. */
export abstract class Choice<Props extends ChoiceProps = ChoiceProps> extends PureComponent<Props> {
  handleChange = (value: unknown): void => {
    this.props.onChange?.(value, this)
    this.props.formOnChange?.(value, this)
  }
}
