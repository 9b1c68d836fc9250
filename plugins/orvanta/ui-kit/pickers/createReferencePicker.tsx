import type { ComponentType } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import type { ChoiceProps } from '../elements/choices/Choice.ts'
import { type ReferenceList, useReferenceList } from './useReferenceList.ts'

interface ReferencePickerSettings<Item> {
  list: ReferenceList<Item>
  /** One of the kit's choices. */
  control: ComponentType<ChoiceProps>
  textField: string
  valueField: string
  /** Shown in the field until the list has arrived. */
  loadingText?: string
  /** The picker's own texts, read when it is drawn; those of its owner win. */
  texts?: () => Pick<ChoiceProps, 'placeholder' | 'messages'>
}

/** A choice that fills itself from the back-end. After a failure it stays empty, and the next one asks again. */
export function createReferencePicker<Item>({
  list,
  control: Control,
  textField,
  valueField,
  loadingText,
  texts,
}: ReferencePickerSettings<Item>) {
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind of picker
  return function ReferencePicker({ context, ...given }: ChoiceProps & { context?: string }) {
    const props = { ...texts?.(), ...given }
    const { items, isLoading } = useReferenceList(list, context)
    const placeholder = isLoading && loadingText ? loadingText : props.placeholder
    return (
      <Control
        {...props}
        data={items}
        busy={isLoading}
        textField={textField}
        valueField={valueField}
        translate={list.hasOwnNames ? undefined : builtInName}
        placeholder={placeholder}
      />
    )
  }
}
