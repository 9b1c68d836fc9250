/*
 * Binds ticks, dropdowns, multiselects, radio groups and a color picker to the section form around
 * them. Each field compares its value with the stored one, checks it with findProblem where it has
 * rules, and hands both results to useSectionField. That hook returns the error to show and the
 * function that sends a change on. The fields keep no value of their own, so a choice shows only
 * once the owner passes the new value back in. They must be rendered inside an AccountSectionForm,
 * because the hook reads its context without a fallback.
 */
import { useId } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ColorPickerInput } from '#ui-kit/controls/ColorPickerInput.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { ValidationMessage } from '#ui-kit/elements/form/messages.tsx'
import { NO_CHOICE } from '../changeProfile.ts'
import { useSectionField } from './AccountSectionForm.tsx'
import { type FieldProps, findProblem } from './validation.ts'

export interface Option {
  id?: string | number
}

interface Listed {
  /** Nothing while they are on their way. */
  options: readonly Option[] | undefined
  /**
   * The property of an option that holds its text. Dropdowns fall back to 'name' and multiselects
   * to 'title', so a list of the other shape must say so.
   */
  textField?: string
}

/** The options of one of the profile's own choices. */
export function toOptions<Id extends string>(ids: readonly Id[], texts: Record<Id, string>) {
  return ids.map((id) => ({ id, name: texts[id] }))
}

/**
 * Passes no problem to the form, so a tick can make the section dirty but never invalid.
 */
export function AccountCheckboxField(props: {
  name: string
  label: string
  checked: boolean
  originalChecked: boolean
}) {
  const { name, label, checked, originalChecked } = props
  const { change } = useSectionField(name, checked !== originalChecked)
  return (
    <Tick className="checkbox-column" checked={checked} onChange={change}>
      {label}
    </Tick>
  )
}

/** Reports the id of the chosen option, and 0 for none. */
export function AccountDropdownField(props: FieldProps<string | number> & Listed) {
  const { name, label, value, originalValue, validation, options, textField = 'name' } = props
  // Both 0 and a missing value become the empty text, so a required rule catches them as not
  // chosen.
  const problem = findProblem(String(value || ''), validation)
  // A stored undefined and a reported 0 both mean none. Without the fallback to 0, picking the
  // empty row where nothing was stored would count as a change.
  const { error, change } = useSectionField(name, (value || 0) !== (originalValue || 0), problem)
  // The text goes under the same property as that of the other options, or the list would find
  // none for this row.
  const none = { id: NO_CHOICE, [textField]: lang.user.editAccount.fieldLabels.noChoice }
  const handleChange = (item: unknown) => {
    // The list gives back one of the options that it was given.
    const { id } = item as Option
    // NO_CHOICE stands for none only inside the list. The section gets 0 instead.
    change(id === NO_CHOICE ? 0 : id)
  }
  return (
    <Field label={label} error={error}>
      {(control) => (
        <DropdownList
          {...control}
          data={[none, ...(options ?? [])]}
          busy={!options}
          valueField="id"
          textField={textField}
          translate={builtInName}
          value={value || NO_CHOICE}
          onChange={handleChange}
        />
      )}
    </Field>
  )
}

/** Reports the chosen records. Their order is no change. */
export function AccountMultiselectField(props: FieldProps<readonly Option[]> & Listed) {
  const { name, label, value = [], originalValue = [], validation, options, textField = 'title', onChange } = props
  // Makes one comparable text of the ids. The sort works on the fresh array from map, so the
  // caller's list keeps its order. It compares ids as text, which is enough here: [9, 10] and [10,
  // 9] both give '10,9'. An empty list gives '', which a required rule reports.
  const toIds = (list: readonly Option[]) =>
    list
      .map(({ id }) => id)
      .sort()
      .join()
  // Registers the field even when the caller brings its own onChange, so the section still knows
  // whether it is valid and dirty.
  const { error, change } = useSectionField(
    name,
    toIds(value) !== toIds(originalValue),
    findProblem(toIds(value), validation),
  )
  // The list gives back some of the options that it was given.
  const handleChange = (chosen: unknown) => (onChange ?? change)(chosen as Option[])
  return (
    <Field label={label} error={error}>
      {(control) => (
        <Multiselect
          {...control}
          data={options}
          busy={!options}
          valueField="id"
          textField={textField}
          translate={builtInName}
          value={value}
          onChange={handleChange}
        />
      )}
    </Field>
  )
}

/** Reports the id of the chosen option. */
export function AccountRadioGroupField(
  props: FieldProps<string> & { options: readonly { id: string; name: string }[] },
) {
  const { name, label, value = '', originalValue = '', validation, options } = props
  // An unanswered question has the value '', which should match no option's id, so that no tick is
  // set.
  const { error, change } = useSectionField(name, value !== originalValue, findProblem(value, validation))
  const labelId = useId()
  return (
    <div className="form-row" role="radiogroup" aria-labelledby={labelId}>
      <span id={labelId} className="form-label">
        {label}
      </span>
      <div className="ov-section-form__answers">
        {options.map((option) => (
          <Tick key={option.id} group={name} checked={option.id === value} onChange={() => change(option.id)}>
            {option.name}
          </Tick>
        ))}
      </div>
      <ValidationMessage valid={!error} message={error} />
    </div>
  )
}

export function AccountColorField({
  name,
  label,
  hint,
  value = '',
  originalValue = '',
  validation,
}: FieldProps<string>) {
  // The picker gets undefined for an empty color, while the comparison and the rules work on ''. A
  // missing color and an empty one are therefore no change.
  const { error, change } = useSectionField(name, value !== originalValue, findProblem(value, validation))
  return (
    <fieldset className="form-row color-picker-input">
      <legend className="form-label">{label}</legend>
      <ColorPickerInput color={value || undefined} onColorChange={(picked) => change(picked.value)} />
      {hint && <p className="help-block">{hint}</p>}
      <ValidationMessage valid={!error} message={error} />
    </fieldset>
  )
}
