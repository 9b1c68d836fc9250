import { type ComponentType, type RefCallback, useLayoutEffect, useRef, useState } from 'react'
import type { ChoiceProps } from '../../elements/choices/Choice.ts'
import { Combobox } from '../../elements/choices/Combobox.tsx'
import { DropdownList } from '../../elements/choices/DropdownList.tsx'
import { Multiselect } from '../../elements/choices/Multiselect.tsx'
import { createReferencePicker } from '../../pickers/createReferencePicker.tsx'
import type { ReferenceList } from '../../pickers/useReferenceList.ts'

type Item = { id: string }

/** How older code works with a picker that it reaches through its element. */
export interface PickerHandle {
  /** The chosen id, or the ids where several can be chosen; given one, chooses it. */
  value(next?: unknown): unknown
  /** The chosen records. */
  dataItems(): unknown[]
  setPlaceholder(text: string): void
  /** For lists that depend on something, such as the states of a country. */
  reloadData(context: string): void
}

export interface PickerProps {
  ref?: RefCallback<HTMLElement>
  id?: string
  /** An id, or a list of them. */
  value?: unknown
  onChange?: (value: unknown) => unknown
  placeholder?: string
  disabled?: boolean
  readOnly?: boolean
  /** The country whose states are offered until `reloadData` names another. */
  defaultRegion?: string
  'aria-label'?: string
}

interface OlderPickerSettings {
  list: ReferenceList<Item>
  textField: string
  isMultiple?: boolean
  /** A list to choose from, without typing. */
  isDropdown?: boolean
}

/** A typed text counts only where it names an entry. */
const SearchCombobox = (props: ChoiceProps) => <Combobox isSearch {...props} />

const handles = new WeakMap<Element, PickerHandle>()

/** The picker that an element field such as `subjectDOM` holds. */
export const pickerOf = (element?: Element | null): PickerHandle | undefined =>
  element ? handles.get(element) : undefined

/** A picker of the older screens: it deals in ids, and a typed text that names no entry is cleared. */
export function createOlderPicker(
  name: string,
  { list, textField, isMultiple = false, isDropdown = false }: OlderPickerSettings,
): ComponentType<PickerProps> {
  const Picker = createReferencePicker<Item>({
    list,
    control: isMultiple ? Multiselect : isDropdown ? DropdownList : SearchCombobox,
    textField,
    valueField: 'id',
  })
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind of picker
  return function OlderPicker({ ref, value, onChange, placeholder, defaultRegion, ...props }: PickerProps) {
    const element = useRef<HTMLDivElement>(null)
    const chosen = useRef<unknown[]>([])
    const [own, setOwn] = useState(value)
    const [text, setText] = useState(placeholder)
    const [context, setContext] = useState<string>()
    const current = value === undefined ? own : value

    const choose = (next: unknown) => {
      setOwn(next)
      onChange?.(next)
    }
    const handleChange = (change: unknown) => {
      const items = (Array.isArray(change) ? change : [change]).filter((item) => typeof item === 'object' && item)
      chosen.current = items
      const ids = items.map(({ id }: Item) => id)
      choose(isMultiple ? ids : (ids[0] ?? ''))
    }
    useLayoutEffect(() => {
      handles.set(element.current!, {
        value: (next) => {
          if (next !== undefined) choose(next)
          return next ?? current
        },
        dataItems: () => findItems(current, [...(list.kept ?? []), ...(chosen.current as Item[])]),
        setPlaceholder: setText,
        reloadData: setContext,
      })
    })
    useLayoutEffect(() => {
      ref?.(element.current)
      return () => void ref?.(null)
    }, [ref])
    return (
      <div ref={element} data-role={name} className="ov-older-picker">
        <Picker
          {...props}
          value={current ?? (isMultiple ? [] : '')}
          placeholder={text}
          context={context ?? defaultRegion}
          onChange={handleChange}
        />
      </div>
    )
  }
}

function findItems(value: unknown, items: Item[]): Item[] {
  const ids = Array.isArray(value) ? value : [value]
  return ids.map((id) => items.find((item) => item.id === id)).filter((item) => item !== undefined)
}
