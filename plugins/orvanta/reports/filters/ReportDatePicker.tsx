import { useEffect, useState } from 'react'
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

/** What is no date isn't passed on: the field shows the last one again, and for a while that it wasn't understood. */
export function ReportDatePicker({ label, date, onChange }: ReportDatePickerProps) {
  const [failure, setFailure] = useState<object>()
  useEffect(() => {
    const timer = failure && setTimeout(() => setFailure(undefined), INVALID_TIME)
    return () => clearTimeout(timer)
  }, [failure])

  const handleChange = (day: number | null) => {
    setFailure(day === null ? {} : undefined)
    if (day !== null) onChange(day)
  }
  return (
    <div>
      <DatePicker aria-label={label} value={date} min={EARLIEST} onChange={handleChange} />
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
