import { type FocusEvent, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import type { Span } from '../model/ReportFilters.ts'

const INVALID_TIME = 3500
/** Anything earlier is a year that is only half typed. */
const EARLIEST = new Date(2000, 0, 1).getTime()

interface ReportDatePickerProps {
  label: string
  date: number
  /** With the local midnight of the day. */
  onChange: (day: number) => void
}

/** A typed date is passed on only when the field is left: on its way to the 28th, the 2nd would pull a range's other end along. */
export function ReportDatePicker({ label, date, onChange }: ReportDatePickerProps) {
  const [typed, setTyped] = useState<{ day: number | null }>()
  const [failure, setFailure] = useState<object>()
  useEffect(() => {
    const timer = failure && setTimeout(() => setFailure(undefined), INVALID_TIME)
    return () => clearTimeout(timer)
  }, [failure])

  const settle = (day: number | null) => {
    setTyped(undefined)
    setFailure(day === null ? {} : undefined)
    if (day !== null) onChange(day)
  }
  const handleChange = (day: number | null) => {
    if (document.activeElement?.matches('.ov-date-picker__segment')) setTyped({ day })
    else settle(day)
  }
  const handleBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (typed && !currentTarget.contains(relatedTarget)) settle(typed.day)
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the field inside is left
    <div onBlur={handleBlur}>
      <DatePicker aria-label={label} value={typed ? typed.day : date} min={EARLIEST} onChange={handleChange} />
      {failure && (
        <p className="help-block error active" role="alert">
          {lang.core.datePicker.invalid}
        </p>
      )}
    </div>
  )
}

interface ReportDateRangePickerProps extends Span {
  onStartDidChange: (day: number) => void
  onEndDidChange: (day: number) => void
}

export function ReportDateRangePicker({ start, end, onStartDidChange, onEndDidChange }: ReportDateRangePickerProps) {
  const { startLbl, endLbl, to } = lang.report.filters.form
  return (
    <div className="ov-report-dates">
      <ReportDatePicker label={startLbl} date={start} onChange={onStartDidChange} />
      <span>{to}</span>
      <ReportDatePicker label={endLbl} date={end} onChange={onEndDidChange} />
    </div>
  )
}
