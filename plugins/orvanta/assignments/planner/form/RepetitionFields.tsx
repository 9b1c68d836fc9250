/*
 * Draws the repetition part of the event form from one Repetition and keeps no state itself. The
 * frequency decides which further fields appear: an interval and an end for anything that repeats,
 * weekdays or a day of the month where they apply. Nothing here clears a field that becomes hidden
 * or disabled, so going from weekly to monthly and back finds the same days ticked.
 */
import { useId } from 'react'
import { ErrorBlock } from '#classes/class-page/shell/blocks.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { MOST_REPEATS, PLANNED_TIME, WEEKDAYS, type Weekday } from '#tenant-server/contract/planner.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import type { Repetition } from '../events/repetition.ts'

interface RepetitionFieldsProps {
  value: Repetition
  /** What is wrong with the last day. */
  error?: string
  /**
   * Gets only the keys that change, such as `{ interval: 2 }`, so the caller has to lay them over
   * the present value.
   */
  onChange: (changes: Partial<Repetition>) => void
}

/** How often an event comes again, on which days, and until when. */
export function RepetitionFields(props: RepetitionFieldsProps) {
  const { value, onChange } = props
  const { label } = lang.drive.details.actions.event
  const repeatOptions = [
    { id: 'NEVER', title: label.never },
    { id: 'DAILY', title: label.daily, unit: label.days },
    { id: 'WEEKLY', title: label.weekly, unit: label.weeks },
    { id: 'MONTHLY', title: label.monthly, unit: label.months },
  ]
  // NEVER has no unit, so a missing unit also hides the interval and the end of the series.
  const unit = repeatOptions.find(({ id }) => id === value.frequency)?.unit
  return (
    <>
      <Field label={label.repeat}>
        {(control) => (
          <DropdownList
            {...control}
            data={repeatOptions}
            textField="title"
            valueField="id"
            value={value.frequency}
            onChange={(option) => onChange({ frequency: (option as { id: Repetition['frequency'] }).id })}
          />
        )}
      </Field>
      {unit && (
        <Field label={label.every}>
          {(control) => (
            <div className="ov-event-form__line ov-row">
              <NumberInput
                {...control}
                {...REPEATS}
                value={value.interval}
                onChange={(interval) => onChange({ interval })}
              />
              {unit}
            </div>
          )}
        </Field>
      )}
      {value.frequency === 'WEEKLY' && <Weekdays {...props} />}
      {value.frequency === 'MONTHLY' && (
        <Field label={label.monthDay}>
          {(control) => (
            <NumberInput
              {...control}
              min={1}
              max={31}
              value={value.monthDay}
              onChange={(monthDay) => onChange({ monthDay })}
            />
          )}
        </Field>
      )}
      {unit && <SeriesEnd {...props} />}
    </>
  )
}

/**
 * Bounds the interval as well as the number of occurrences. It is read only when a component
 * renders, after the module has loaded, and so may stand below its first use.
 */
const REPEATS = { min: 1, max: MOST_REPEATS }

function Weekdays({ value: { weekdays }, onChange }: RepetitionFieldsProps) {
  // Filtering WEEKDAYS, instead of adding to the ticked days, keeps them in its order and without
  // doubles: ticking Monday when Wednesday is there gives Monday, Wednesday.
  const tick = (day: Weekday, isTicked: boolean) =>
    onChange({ weekdays: WEEKDAYS.filter((one) => (one === day ? isTicked : weekdays.includes(one))) })
  return (
    <fieldset className="ov-event-form__group mod-days">
      <legend>{lang.drive.details.actions.event.label.weekdays}</legend>
      {WEEKDAYS.map((_, index) => {
        // The week begins where the dayjs locale has it, so the day comes from `date.day()`, which
        // is 0 for Sunday, and not from the index. Where weeks begin on Monday, index 0 is
        // WEEKDAYS[1].
        const date = dayjs().startOf('week').add(index, 'day')
        const day = WEEKDAYS[date.day()]!
        return (
          <Tick key={day} checked={weekdays.includes(day)} onChange={(isTicked) => tick(day, isTicked)}>
            {date.format('dddd')}
          </Tick>
        )
      })}
    </fieldset>
  )
}

/**
 * Only the input of the chosen end is enabled. Choosing another sends `repeatEnd` alone, so the
 * count and the last day keep their values for when they are wanted again.
 */
function SeriesEnd({ value, error, onChange }: RepetitionFieldsProps) {
  const { label } = lang.drive.details.actions.event
  // The shared id makes the three ticks one group and keeps them apart from the group of any other
  // SeriesEnd on the page.
  const name = useId()
  const option = (repeatEnd: Repetition['repeatEnd'], text: string) => (
    <Tick group={name} checked={value.repeatEnd === repeatEnd} onChange={() => onChange({ repeatEnd })}>
      {text}
    </Tick>
  )
  return (
    <fieldset className="ov-event-form__group">
      <legend>{label.seriesEnd}</legend>
      {option('never', label.never)}
      <div className="ov-event-form__line ov-row">
        {option('count', label.endAfter)}
        <NumberInput
          {...REPEATS}
          aria-label={label.occurrences}
          disabled={value.repeatEnd !== 'count'}
          value={value.count}
          onChange={(count) => onChange({ count })}
        />
      </div>
      <div className="ov-event-form__line ov-row">
        {option('until', label.endOn)}
        <DatePicker
          {...PLANNED_TIME}
          aria-label={label.lastDay}
          disabled={value.repeatEnd !== 'until'}
          value={value.until}
          onChange={(until) => onChange({ until })}
        />
      </div>
      {error && <ErrorBlock>{error}</ErrorBlock>}
    </fieldset>
  )
}
