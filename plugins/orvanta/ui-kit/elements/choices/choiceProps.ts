import type { FormOnChange } from '../form/fieldChange.ts'
import type { ItemComponent } from './ChoiceList.tsx'
import type { OptionFields } from './options.ts'

export interface ChoiceMessages {
  /** Name of the button that opens the list. */
  open?: string
  emptyList?: string
  emptyFilter?: string
  /** The offer to make an entry of the typed text. */
  createNew?: string
}

/** The settings that all choices share. */
export interface ChoiceProps<Source> extends OptionFields {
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
  messages?: ChoiceMessages
  itemComponent?: ItemComponent
  'aria-label'?: string
  'aria-labelledby'?: string
  onChange?: (value: unknown, control: Source) => unknown
  onSelect?: (item: unknown) => unknown
  formOnChange?: FormOnChange
}
