import clsx from 'clsx'
import { useState } from 'react'
import {
  DatePicker as AriaDatePicker,
  Button,
  DateInput,
  DateSegment,
  type DateValue,
  Group,
  Label,
  Text,
} from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import { PageLocale } from '../../elements/PageLocale.tsx'
import { CalendarPopover } from './CalendarPopover.tsx'
import { type DateLimits, toDateValue, toTime } from './dateValues.ts'
import './dates.css'

export interface DatePickerProps extends DateLimits {
  id?: string
  className?: string
  /** Shown above the field; without it, name the field by `aria-label` or `aria-labelledby`. */
  label?: string
  'aria-label'?: string
  'aria-labelledby'?: string
  /** Epoch milliseconds. */
  value?: number | null
  disabled?: boolean
  readOnly?: boolean
  /** Null when the field is emptied or holds a date out of its limits. A date without a time is its local midnight. */
  onChange?: (time: number | null) => unknown
}

/** A date, typed or picked from a calendar. Order of fields, clock and first weekday follow the page's locale. */
export function DatePicker(props: DatePickerProps) {
  const { className, label, value = null, time = false, min, max, disabled, readOnly, onChange, ...named } = props
  const [isEditing, setEditing] = useState(false)
  /** What was entered last. It stays while it is typed, whatever the owner makes of a year that is half there. */
  const [draft, setDraft] = useState<{ date: DateValue | null; reported: number | null; wasLeft?: boolean }>()
  if (draft && !isEditing && draft.reported !== value) setDraft(undefined)

  const handleChange = (date: DateValue | null) => {
    const reported = toTime(date, { time, min, max })
    setDraft({ date, reported })
    if (reported !== value) onChange?.(reported)
  }
  const handleFocusChange = (isFocused: boolean) => {
    setEditing(isFocused)
    if (!isFocused) setDraft((last) => last && { ...last, wasLeft: true })
  }
  const isInvalid = Boolean(draft?.wasLeft && draft.date && draft.reported === null)
  return (
    <PageLocale>
      <AriaDatePicker
        {...named}
        className={clsx('ov-date-picker', className)}
        value={draft ? draft.date : toDateValue(value, time)}
        granularity={time ? 'minute' : 'day'}
        minValue={toDateValue(min, time)}
        maxValue={toDateValue(max, time)}
        isDisabled={disabled}
        isReadOnly={readOnly}
        isInvalid={isInvalid}
        validationBehavior="aria"
        onFocusChange={handleFocusChange}
        onChange={handleChange}
      >
        {label && <Label className="ov-form-element__label">{label}</Label>}
        <Group className="form-control ov-choice__field">
          <DateInput className="ov-date-picker__input">
            {(segment) => <DateSegment segment={segment} className="ov-date-picker__segment" />}
          </DateInput>
          <Button className="ov-choice__toggle p-icon-calendar" aria-label={lang.core.datePicker.open} />
        </Group>
        {isInvalid && (
          <Text slot="errorMessage" className="help-block error">
            {lang.core.datePicker.invalid}
          </Text>
        )}
        <CalendarPopover />
      </AriaDatePicker>
    </PageLocale>
  )
}
