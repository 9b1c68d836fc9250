/*
 * Renders a text field with a clear and a search button, and works with or without an owner that
 * keeps the text. Typing goes into the field's own state and out through both change callbacks;
 * the text shown is the owner's `value` if there is one, else that state. The search button and
 * the Enter key both hand the shown text to `onSubmit`. Clearing is reported through `clearAction`
 * alone.
 */
import clsx from 'clsx'
import { type ChangeEvent, type FocusEvent, type KeyboardEvent, type MouseEvent, memo, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from './buttons/Button.tsx'
import type { FormOnChange } from './form/fieldChange.ts'
import { ElementInput } from './inputs/ElementInput.tsx'

export interface SearchInputProps {
  id?: string
  label?: string
  placeholder?: string
  hideLabel?: boolean
  /** The empty text can be searched for, too. */
  alwaysSubmittable?: boolean
  /** Stops the buttons; the field can still be typed in. */
  disabled?: boolean
  /** Shown in place of what was typed. */
  value?: string
  onChange?: (text: string, id: string) => unknown
  onSubmit?: (text: string) => unknown
  clearAction?: (event: MouseEvent) => unknown
  onFocus?: (event: FocusEvent<HTMLInputElement>) => unknown
  onBlur?: (event: FocusEvent<HTMLInputElement>) => unknown
  wrapperCls?: string
  formOnChange?: FormOnChange
}

/** A search field with buttons to clear and to search. */
export const SearchInput = memo(function SearchInput({
  id = 'unique-search-id',
  label = lang.core.searchList.searchPlaceholder,
  placeholder = 'Place Holder Text',
  hideLabel = false,
  alwaysSubmittable = false,
  disabled = false,
  value,
  onChange,
  onSubmit,
  clearAction,
  onFocus,
  onBlur,
  wrapperCls = '',
  formOnChange,
}: SearchInputProps) {
  // Follows the typing even while `value` is given, but is shown only without one.
  const [searchText, setSearchText] = useState('')
  // An empty `value` still counts as given: with '' from the owner and 'abc' typed, the field
  // stays empty.
  const shown = value ?? searchText
  // A disabled field counts as blank even with text in it, so its clear button is still drawn but
  // gets `disabled`.
  const isBlank = disabled || !shown
  const handleChange = ({ target }: ChangeEvent<HTMLInputElement>) => {
    setSearchText(target.value)
    onChange?.(target.value, id)
    formOnChange?.(target.value, id)
  }
  // Neither change callback is called here. An owner that passes `value` has to empty it in
  // `clearAction`, or the old text stays in the field.
  const handleClear = (event: MouseEvent) => {
    event.preventDefault()
    setSearchText('')
    clearAction?.(event)
  }
  const handleSubmit = (event: MouseEvent) => {
    // The button is of type "submit", so a surrounding form would otherwise be sent by the browser
    // as well.
    event.preventDefault()
    onSubmit?.(shown)
  }
  // Inside a form the browser presses the search button itself.
  const handleKeyDown = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
    // Calling `onSubmit` here too would search twice for one press of Enter in a form.
    if (key !== 'Enter' || currentTarget.form) return
    // The same condition as the search button's, turned round: on an empty field Enter passes on
    // '' with `alwaysSubmittable` and does nothing without it.
    if (alwaysSubmittable || !isBlank) onSubmit?.(shown)
  }
  return (
    <label className={clsx('ov-n-search', 'ov-form-element', hideLabel && 'mod-hide-label', wrapperCls)} htmlFor={id}>
      <span className="ov-form-element__field-label">{label}</span>
      <span className="ov-form-element__component">
        <ElementInput
          wrapperCls="ov-n-search__input"
          type="text"
          id={id}
          name={label}
          aria-label={label}
          placeholder={placeholder}
          value={shown}
          onChange={handleChange}
          onKeyDown={handleKeyDown}
          onFocus={onFocus}
          onBlur={onBlur}
        />
        {shown && (
          <Button
            buttonType={4}
            wrapperCls="ov-n-search__clear-button mod-icon"
            icon="p-icon-times-circle"
            tooltip={lang.core.list.clearSearch}
            disabled={isBlank}
            action={handleClear}
          />
        )}
        <Button
          buttonType={4}
          type="submit"
          wrapperCls="ov-n-search__search-button mod-icon"
          icon="p-icon-search"
          tooltip={label}
          disabled={isBlank && !alwaysSubmittable}
          action={handleSubmit}
        />
      </span>
    </label>
  )
})
