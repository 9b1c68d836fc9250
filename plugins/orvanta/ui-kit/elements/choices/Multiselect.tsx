import clsx from 'clsx'
import { type KeyboardEvent, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { ComboBox, ComboBoxStateContext, Input, type InputProps } from 'react-aria-components'
import { fold } from '#foundation/locale/fold.ts'
import { PageLocale } from '../PageLocale.tsx'
import { Choice, type ChoiceProps, type ChoiceViewProps, frameProps } from './Choice.ts'
import { ChoiceChip } from './ChoiceChip.tsx'
import { ChoiceField } from './ChoiceField.tsx'
import { ChoiceList } from './ChoiceList.tsx'
import { optionsOf } from './options.ts'

export interface MultiselectProps extends ChoiceProps {
  /** Left out, the control opens and closes by itself. */
  open?: boolean
  onToggle?: (open: boolean) => unknown
  /** Told of a typed text that is to become an entry; the page adds it. */
  onCreate?: (text: string) => unknown
  /** A text that is left standing in the field becomes an entry too. */
  createOnBlur?: boolean
  /** A text that names no entry stays in the field until it is dealt with. */
  keepsText?: boolean
  /** Letters that can be typed. */
  maxLength?: number
  /** What stands typed in the field, also when a choice empties it. */
  onTextChange?: (text: string) => unknown
}

/** A choice of several items, shown as chips in the field. */
export class Multiselect extends Choice<MultiselectProps> {
  override render(): ReactNode {
    return <MultiselectView {...this.props} onChange={this.handleChange} />
  }
}

function MultiselectView(props: ChoiceViewProps<MultiselectProps>) {
  const { id, className, data = [], value, defaultValue, placeholder, disabled, readOnly, open } = props
  const { onToggle, onChange, onSelect, onCreate } = props
  const [own, setOwn] = useState(defaultValue)
  const [typed, keepTyped] = useState('')
  const setTyped = (text: string) => {
    keepTyped(text)
    if (text !== typed) props.onTextChange?.(text)
  }
  const isTabbingOut = useRef(false)
  const options = optionsOf(data, props)
  const chosen = optionsOf(listOf(value === undefined ? own : value), props).map(
    (option) => options.find(({ id }) => id === option.id) ?? option,
  )

  const report = (next: unknown[]) => {
    setOwn(next)
    onChange(next)
  }
  const handleChange = (ids: readonly unknown[]) => {
    const known = [...chosen, ...options]
    const next = ids.map((id) => known.find((option) => option.id === id)!)
    const added = next.find((option) => !chosen.includes(option))
    // Leaving the field repeats the choice as it was, and Tab would untick the entry that was ticked last.
    if (!added && (next.length === chosen.length || isTabbingOut.current)) return
    // Nor does it tick the entry that the pointer happens to rest on.
    if (isTabbingOut.current && !typed) return
    setTyped('')
    if (added) onSelect?.(added.item)
    report(next.map(({ item }) => item))
  }
  const removeAt = (place: number) => report(chosen.filter((_, index) => index !== place).map(({ item }) => item))
  const create = () => {
    setTyped('')
    onCreate?.(typed)
  }
  /** Takes the entry whose whole text has been typed, or that `isMeant` names, if there is just one. */
  const takeTyped = (isMeant = (text: string) => text === keyOf(typed)) => {
    const [option, another] = options.filter(({ text }) => isMeant(keyOf(text)))
    if (!option || another) return false
    setTyped('')
    if (chosen.some(({ id }) => id === option.id)) return true
    onSelect?.(option.item)
    report([...chosen, option].map(({ item }) => item))
    return true
  }
  const handleBlur = () => {
    isTabbingOut.current = false
    if (takeTyped()) return
    if (props.createOnBlur && typed) create()
    else if (!props.keepsText || !typed.trim()) setTyped('')
  }
  /** Where nothing can be created, Enter takes the only entry that holds the text. */
  const handleKeyCapture = (event: KeyboardEvent<HTMLInputElement>) => {
    isTabbingOut.current = event.key === 'Tab'
    if (onCreate || event.key !== 'Enter' || !typed.trim()) return
    const holdsText = (text: string) => keyOf(text).includes(keyOf(typed))
    // A list that opens again shows all entries, and marks one that has nothing to do with the text.
    const marked = document.getElementById(event.currentTarget.getAttribute('aria-activedescendant') ?? '')
    if (marked && holdsText(marked.textContent)) return
    event.preventDefault()
    event.stopPropagation()
    if (!takeTyped()) takeTyped(holdsText)
  }
  const handleKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Backspace' && !typed && chosen.length && !readOnly) removeAt(chosen.length - 1)
    const isOnOption = event.currentTarget.hasAttribute('aria-activedescendant')
    if (!onCreate || event.key !== 'Enter' || !typed || isOnOption) return
    event.preventDefault()
    if (!takeTyped()) create()
  }
  return (
    <PageLocale>
      <ComboBox
        selectionMode="multiple"
        {...frameProps({ ...props, className: clsx('mod-multiple', className) })}
        defaultItems={options}
        defaultFilter={(text, search) => props.filter === false || keyOf(text).includes(keyOf(search))}
        value={chosen.map((option) => option.id)}
        inputValue={typed}
        allowsCustomValue
        allowsEmptyCollection
        menuTrigger="focus"
        isReadOnly={readOnly}
        onInputChange={setTyped}
        onChange={handleChange}
        onOpenChange={(isOpen) => onToggle?.(isOpen)}
        onClick={(event) => event.preventDefault()}
        onBlur={handleBlur}
      >
        <ChoiceField {...props}>
          {chosen.map((option, index) => (
            <ChoiceChip
              key={option.id}
              text={option.text}
              disabled={disabled || readOnly}
              onRemove={() => removeAt(index)}
            />
          ))}
          <OpeningInput
            id={id}
            className="ov-choice__input"
            maxLength={props.maxLength}
            placeholder={chosen.length ? undefined : placeholder}
            onKeyDown={handleKeyDown}
            onKeyDownCapture={handleKeyCapture}
          />
        </ChoiceField>
        <ChoiceList {...props} isFiltered={data.length > 0} onCreate={onCreate && typed ? create : undefined} />
        {open !== undefined && <OpenAs open={open} />}
      </ComboBox>
    </PageLocale>
  )
}

/** A press into the field opens the list, also when the field has the focus already. */
function OpeningInput(props: InputProps) {
  const state = useContext(ComboBoxStateContext)
  const handleClick = () => {
    if (!state?.isOpen) state?.open(null, 'manual')
  }
  return <Input {...props} onClick={handleClick} />
}

/** Holds the list open or closed as the page says. */
function OpenAs({ open }: { open: boolean }) {
  const state = useContext(ComboBoxStateContext)
  useEffect(() => {
    if (!state || state.isOpen === open) return
    if (open) state.open(null, 'manual')
    else state.close()
  })
  return null
}

const keyOf = (text: string) => fold(text.trim())

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : value ? [value] : [])
