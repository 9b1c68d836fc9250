import clsx from 'clsx'
import { type MouseEvent, useRef, useState } from 'react'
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
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { ENDING_KEYS, useHeld } from '../../elements/inputs/useHeld.ts'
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
  /** Null when the field was emptied or holds a date out of its limits. A date without a time is its local midnight. */
  onChange?: (time: number | null) => unknown
}

interface Draft {
  date: DateValue | null
  time: number | null
  /** It is being typed, and nobody has heard of it yet. */
  isHeld: boolean
  wasLeft?: boolean
  /** What the owner held, and goes on holding where it can't do without a date. */
  before: number | null
}

/**
 * A date, typed or picked from a calendar. Order of fields, clock and first weekday follow the page's locale. A typed one
 * counts when the field is left, or at Enter: on its way to the 28th it is the 2nd, and what follows it would go along.
 */
export function DatePicker(props: DatePickerProps) {
  const { className, label, value = null, time = false, min, max, disabled, readOnly, onChange, ...named } = props
  const [isEditing, setEditing] = useState(false)
  /** What was entered last, for as long as the owner holds the same. */
  const [draft, showDraft] = useState<Draft>()
  /** The same, for when the field changes its date once more while it is being left, as with 31 February. */
  const latest = useRef<Draft>(undefined)
  const group = useRef<HTMLDivElement>(null)
  const setDraft = (next?: Draft) => {
    latest.current = next
    showDraft(next)
  }
  const isRefused = draft?.date && draft.time === null && draft.before === value
  if (draft && !draft.isHeld && !isEditing && draft.time !== value && !isRefused) showDraft(undefined)

  const report = (entered: number | null) => {
    if (entered !== value) onChange?.(entered)
  }
  const handleChange = (date: DateValue | null) => {
    const entered = toTime(date, { time, min, max })
    const isHeld = Boolean(document.activeElement?.matches('.ov-date-picker__segment'))
    setDraft({ date, time: entered, isHeld, before: value })
    if (!isHeld) report(entered)
  }
  const settle = () => {
    const entered = latest.current
    if (!entered?.isHeld) return
    // With an empty part it is no date, and the field shows the last one again.
    if (entered.date && group.current?.querySelector('[data-placeholder]')) return setDraft()
    setDraft({ ...entered, isHeld: false })
    report(entered.time)
  }
  const handleFocusChange = (isFocused: boolean) => {
    setEditing(isFocused)
    if (isFocused) return
    settle()
    showDraft((last) => last && { ...last, wasLeft: true })
  }
  useHeld(Boolean(draft?.isHeld), settle)
  const isInvalid = Boolean(draft?.wasLeft && draft.date && draft.time === null)
  return (
    <PageLocale>
      <AriaDatePicker
        {...named}
        className={clsx('ov-date-picker', className)}
        value={draft ? draft.date : toDateValue(value, time)}
        // An empty field opens its calendar there.
        placeholderValue={toDateValue(new Date(schoolNow()).setHours(0, 0, 0, 0), time)}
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
        <Group
          ref={group}
          className="form-control ov-choice__field"
          onKeyDownCapture={({ key }) => ENDING_KEYS.includes(key) && settle()}
          onClickCapture={focusPressed}
        >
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

/** In a line that runs both ways, as in Arabic, the browser puts the caret into a neighbour of the pressed part. */
function focusPressed({ target }: MouseEvent): void {
  const part = (target as Element).closest<HTMLElement>('[role="spinbutton"]')
  if (part !== document.activeElement) part?.focus()
}
