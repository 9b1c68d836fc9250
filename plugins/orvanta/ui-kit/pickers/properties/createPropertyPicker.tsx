import clsx from 'clsx'
import { type ComponentType, type ElementType, type ReactNode, useEffect, useEffectEvent, useMemo } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { ChoiceMessages } from '../../elements/choices/Choice.ts'
import type { ComboboxProps } from '../../elements/choices/Combobox.tsx'
import type { DropdownListProps } from '../../elements/choices/DropdownList.tsx'
import { FormChoice, type FormChoiceProps } from '../../elements/choices/FormChoice.ts'
import type { MultiselectProps } from '../../elements/choices/Multiselect.tsx'
import { type ReferenceList, useReferenceList } from '../useReferenceList.ts'

type Settings = ComboboxProps & DropdownListProps & MultiselectProps

export interface PropertyPickerProps extends Partial<FormChoiceProps> {
  disabled?: boolean
  /** Marks the label. */
  required?: boolean
  /** Replace the picker's own as a whole. */
  messages?: ChoiceMessages
  /** Settings of the control; each wins over the picker's own. */
  config?: Settings
  /** A drop-down list begins with an entry without an id, which takes the choice back. */
  clearable?: boolean
  /** Told of the list once it has arrived. */
  onLoad?: (list: object[]) => unknown
}

export interface PropertyPickerKind<Extra> {
  id: string
  /** One of the kit's labelled choices. */
  Field: ElementType
  list: ReferenceList<object>
  /** What the list depends on. */
  contextOf?: (props: Extra) => string | undefined
  /** Until its list has arrived a picker can't be used at all, or its open list says that it is loading. */
  whileLoading: 'disabled' | 'texts'
  /** A label that its owner can only hide. */
  label?: () => string
  clearable?: boolean
  /** What the field shows, where that isn't simply its `value`. */
  shown?: (props: PropertyPickerProps & Extra, items: object[]) => unknown
  settings?: (loaded: boolean) => Settings
}

/** A labelled picker of a properties form: it fills itself, and reports to its owner and to the form around it. */
export function createPropertyPicker<Extra = object>(kind: PropertyPickerKind<Extra>) {
  type Props = PropertyPickerProps & Extra
  class PropertyPicker extends FormChoice<Props & FormChoiceProps> {
    static readonly defaultProps = { id: kind.id, label: '', value: '' }

    override render(): ReactNode {
      return <PickerField kind={kind} given={this.props} onChange={this.handleChange} />
    }
  }
  // The defaults stand in for what a form's choice requires.
  return PropertyPicker as unknown as ComponentType<Props>
}

interface PickerFieldProps<Extra> {
  kind: PropertyPickerKind<Extra>
  given: PropertyPickerProps & Extra & FormChoiceProps
  onChange: (value: unknown) => void
}

function PickerField<Extra>({ kind, given, onChange }: PickerFieldProps<Extra>) {
  const { id, label, value, hideLabel, wrapperCls, disabled, required, messages, config, onLoad } = given
  const { items, isAsked, loaded } = useReferenceList(kind.list, kind.contextOf?.(given))
  const hasBlank = loaded && (given.clearable ?? kind.clearable)
  const data = useMemo(() => (hasBlank ? [{ id: '', name: '' }, ...items] : items), [hasBlank, items])

  const tellOfLoad = useEffectEvent((list: object[]) => onLoad?.(list))
  useEffect(() => {
    if (loaded) tellOfLoad(items)
  }, [loaded, items])

  const isLocked = !loaded && kind.whileLoading === 'disabled'
  const own: Settings = {
    data,
    textField: 'name',
    valueField: 'id',
    translate: kind.list.hasOwnNames ? undefined : builtInName,
    busy: isLocked && isAsked,
    disabled: disabled || isLocked,
    ...(hasBlank && { itemComponent: Entry, valueComponent: Entry }),
    ...(kind.whileLoading === 'texts' && { messages: listMessages(loaded) }),
    ...kind.settings?.(loaded),
    ...(messages && { messages }),
  }
  const title = kind.label?.() ?? label
  return (
    <kind.Field
      id={id}
      label={title}
      hideLabel={hideLabel || !title}
      wrapperCls={clsx(required && 'mod-required', wrapperCls)}
      value={kind.shown ? kind.shown(given, data) : value}
      config={{
        ...own,
        ...(!title && { 'aria-labelledby': undefined, 'aria-label': config?.placeholder ?? own.placeholder }),
        ...config,
      }}
      onChange={onChange}
    />
  )
}

/** An entry of a list that has a blank one. */
function Entry({ item }: { item: unknown }) {
  const { name, title } = item as { name?: string; title?: string }
  return (
    builtInName(name || title) || (
      <span className="ov-choice__placeholder">{lang.elementPropertiesComponents.labels.none}</span>
    )
  )
}

export function listMessages(loaded: boolean): ChoiceMessages {
  const { ariaOpen, list, filter, loading } = lang.elementPropertiesComponents.reactWidget
  return { open: ariaOpen, emptyList: loaded ? list : loading, emptyFilter: loaded ? filter : loading }
}
