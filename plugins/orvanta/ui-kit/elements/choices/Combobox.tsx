import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useContext,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { ComboBox, ComboBoxStateContext, Input, type InputProps } from 'react-aria-components'
import { fold } from '#foundation/locale/fold.ts'
import { PageLocale } from '../PageLocale.tsx'
import { Choice, type ChoiceProps, type ChoiceViewProps, frameProps } from './Choice.ts'
import { ChoiceField } from './ChoiceField.tsx'
import { ChoiceList } from './ChoiceList.tsx'
import { findOption, type Option, optionsOf, textOf } from './options.ts'

export interface ComboboxProps extends ChoiceProps {
  /** Completes the typed text with the first entry that begins with it. */
  suggest?: boolean
  /** Where a new text is as good as an entry, nothing says that none matches. */
  hidesEmptyList?: boolean
  /** A typed text only looks for an entry: Enter and Tab take the nearest one. */
  isSearch?: boolean
  /** What is typed, also when it names an entry. */
  onTextChange?: (text: string) => unknown
}

/** A text field with a list of proposals; it reports the item, or the text that matches none. */
export class Combobox extends Choice<ComboboxProps> {
  override render(): ReactNode {
    return <ComboboxView {...this.props} onChange={this.handleChange} />
  }
}

function ComboboxView(props: ChoiceViewProps<ComboboxProps>) {
  const { id, data = [], value, defaultValue, placeholder, readOnly, suggest, onChange, onSelect } = props
  const input = useRef<HTMLInputElement>(null)
  const isComposing = useRef(false)
  const [own, setOwn] = useState(defaultValue)
  /** What is being typed; once the field is left, it shows its value again. */
  const [draft, setDraft] = useState<{ typed: string; text: string; former?: Option } | null>(null)
  const options = optionsOf(data, props)
  const current = value === undefined ? own : value
  const chosen = findOption(options, current, props)
  const text = draft?.text ?? chosen?.text ?? textOf(current, props)

  const words = fold(draft?.typed.trim() ?? '')
  const found = props.isSearch && words ? options.filter((option) => fold(option.text).includes(words)) : []
  const exact = found.find((option) => fold(option.text) === words)
  const nearest = exact ?? found.find((option) => fold(option.text).startsWith(words)) ?? found[0]

  useLayoutEffect(() => {
    if (draft && draft.text !== draft.typed) input.current?.setSelectionRange(draft.typed.length, draft.text.length)
  }, [draft])

  const report = (next: unknown) => {
    setOwn(next)
    onChange(next)
  }
  const handleInput = (typed: string) => {
    if (typed === text) return
    const isLonger = typed.length > (draft?.typed ?? text).length
    const begins = (option: { text: string }) => option.text.toLocaleLowerCase().startsWith(typed.toLocaleLowerCase())
    // Screen keyboards compose every word: a text that changes under them is written twice.
    const completed = suggest && isLonger && !isComposing.current ? options.find(begins) : undefined
    const match = completed ?? options.find((option) => option.text === typed)
    setDraft({ typed, text: completed?.text ?? typed, former: draft ? draft.former : chosen })
    props.onTextChange?.(typed)
    report(match ? match.item : typed)
  }
  const handleSelect = (id: unknown) => {
    const option = options.find((candidate) => candidate.id === id)
    if (!option) return
    setDraft(null)
    onSelect?.(option.item)
    if (option.id !== chosen?.id) report(option.item)
  }
  /** A search that is left by a click takes the entry that it names. While it may mean several, the former one stays. */
  const handleBlur = () => {
    const meant = exact ?? (found.length > 1 ? draft?.former : found[0])
    if (meant) handleSelect(meant.id)
    setDraft(null)
  }
  return (
    <PageLocale>
      <ComboBox
        {...frameProps(props)}
        defaultItems={options}
        defaultFilter={(candidate) => props.filter === false || fold(candidate).includes(fold(draft?.typed ?? text))}
        value={chosen?.id ?? null}
        inputValue={text}
        allowsCustomValue
        allowsEmptyCollection={!props.hidesEmptyList}
        isReadOnly={readOnly}
        onInputChange={handleInput}
        onChange={handleSelect}
        onBlur={handleBlur}
      >
        <ChoiceField {...props}>
          <OpeningInput
            ref={input}
            id={id}
            nearest={nearest?.id}
            className="ov-choice__input"
            placeholder={placeholder}
            onCompositionStart={() => {
              isComposing.current = true
            }}
            onCompositionEnd={() => {
              isComposing.current = false
            }}
          />
        </ChoiceField>
        <ChoiceList {...props} isFiltered={data.length > 0} />
      </ComboBox>
    </PageLocale>
  )
}

interface OpeningInputProps extends InputProps {
  ref: Ref<HTMLInputElement>
  /** The id of the entry to take when the user has gone to none. */
  nearest?: string
}

/** The field looks like a list's, so a click anywhere in it opens the list. */
function OpeningInput({ nearest, ...props }: OpeningInputProps) {
  const state = useContext(ComboBoxStateContext)
  const handleClick = ({ currentTarget }: MouseEvent<HTMLInputElement>) => {
    if (!currentTarget.readOnly && !state?.isOpen) state?.open(null, 'manual')
  }
  // On its way down, before the list takes the entry that the user has gone to.
  const handleKeyDown = ({ key }: KeyboardEvent) => {
    if (!nearest || !state?.isOpen || state.selectionManager.focusedKey !== null) return
    if (key === 'Enter' || key === 'Tab') state.selectionManager.setFocusedKey(nearest)
  }
  return <Input {...props} onClick={handleClick} onKeyDownCapture={handleKeyDown} />
}
