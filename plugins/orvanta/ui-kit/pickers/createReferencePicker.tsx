import { type ComponentType, useEffect, useState } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { ChoiceProps } from '../elements/choices/Choice.ts'

/** A list of the back-end that pickers offer. */
export interface ReferenceList<Item> {
  /** The context is what the list depends on, such as the country of a list of states. */
  source: (context?: string) => Promise<Item[]>
  /** Kept for all pickers of the page once it has arrived. */
  isShared?: boolean
  kept?: Item[]
}

interface ReferencePickerSettings<Item> {
  list: ReferenceList<Item>
  /** One of the kit's choices. */
  control: ComponentType<ChoiceProps>
  textField: string
  valueField: string
  /** Shown in the field until the list has arrived. */
  loadingText?: string
}

/** A choice that fills itself from the back-end. After a failure it stays empty, and the next one asks again. */
export function createReferencePicker<Item>({
  list,
  control: Control,
  textField,
  valueField,
  loadingText,
}: ReferencePickerSettings<Item>) {
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind of picker
  return function ReferencePicker({ context, ...props }: ChoiceProps & { context?: string }) {
    const { items, isLoading } = useReferenceList(list, context)
    const placeholder = isLoading && loadingText ? loadingText : props.placeholder
    return (
      <Control
        {...props}
        data={items}
        busy={isLoading}
        textField={textField}
        valueField={valueField}
        placeholder={placeholder}
      />
    )
  }
}

function useReferenceList<Item>(list: ReferenceList<Item>, context?: string) {
  const [items, setItems] = useState(list.kept ?? [])
  const [isLoading, setLoading] = useState(!list.kept)
  useEffect(() => {
    let isWanted = true
    setLoading(!list.kept)
    readList(list, context)
      .then((read) => isWanted && setItems(read))
      .catch((error) => ErrorLog.error('createReferencePicker -> useReferenceList', error))
      .finally(() => isWanted && setLoading(false))
    return () => {
      isWanted = false
    }
  }, [list, context])
  return { items, isLoading }
}

async function readList<Item>(list: ReferenceList<Item>, context?: string): Promise<Item[]> {
  // Another picker's list may have arrived since this one was drawn.
  if (list.kept) return list.kept
  const items = await list.source(context)
  if (list.isShared) list.kept = items
  return items
}
