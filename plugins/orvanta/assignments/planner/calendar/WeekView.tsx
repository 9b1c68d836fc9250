/*
 * Draws the days of a `Week` and hands the reader's moves back to it through `step`, `show` and
 * `load`. Below the bar stands either the failure with its retry or the seven days, with a note
 * above them when nothing is planned. Each day draws its entries, and each entry converts its raw
 * record before showing it. The two optional click handlers decide what can be done: with them
 * there are buttons to add and open events, without them an entry is a link to a response or plain
 * text.
 */
import '../planner.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type CSSProperties, useEffect, useMemo, useRef } from 'react'
import { Icon } from '#classes/class-page/shell/blocks.tsx'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { datesAs } from '#foundation/utils/datesAs.ts'
import { today } from '#foundation/utils/schoolClock.ts'
import { PLANNED_TIME } from '#tenant-server/contract/planner.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import { type PlannerEvent, PlannerEventFormatter } from '../events/PlannerEventFormatter.ts'
import { type CalendarDay, type DayEntry, isDelivery } from './layOutWeek.ts'
import type { Week } from './Week.ts'

/** Only teachers have these. */
interface Planning {
  /**
   * Gets the day's local midnight. Leaving it out also switches the text of the empty state to the
   * one for students.
   */
  onAddDidClick?: (day: Date) => void
  /**
   * Gets the converted event, not the raw record.
   */
  onEventDidClick?: (event: PlannerEvent) => void
}

/** Seven days with what is planned on them, and the ways to other weeks. */
export const WeekView = observer(function WeekView({ week, ...planning }: Planning & { week: Week }) {
  const texts = lang.class.calendar
  const { days, failure, isLoading, day: shownDay } = week
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Waits for the end of loading, because entries that arrive later would change the height of
    // stacked days and push the wanted one away. A new day within the same week scrolls without a
    // load.
    if (!isLoading) bringIntoView(list.current, dayjs(shownDay).day())
  }, [isLoading, shownDay])
  const range = datesAs({ dateStyle: 'long' }, 'LL')
  return (
    <div className="ov-week" aria-busy={isLoading}>
      <div className="ov-week__bar">
        <h2 aria-live="polite">{range.formatRange(days[0]!.date, days[6]!.date)}</h2>
        <div className="ov-week__steps" data-repeats>
          <IconButton icon="p-icon-caret-left" label={texts.previous} onClick={() => week.step(-1)} />
          <Button text={lang.class.badgeList.filter.date.today} action={() => week.show(today())} />
          <IconButton icon="p-icon-caret-right" label={texts.next} onClick={() => week.step(1)} />
        </div>
        <DatePicker
          {...PLANNED_TIME}
          aria-label={texts.goTo}
          value={week.day}
          onChange={(day) => day && week.show(day)}
        />
      </div>
      {failure ? (
        <ListFailure failure={failure.reason} onRetry={week.load} />
      ) : (
        <>
          {week.isEmpty && (
            <EmptyState
              wrapperCls="p-icon-calendar"
              title={texts.empty.header}
              description={planning.onAddDidClick ? texts.empty.teacher : texts.empty.student}
            />
          )}
          <div ref={list} className="ov-week__days" style={widthsOf(days)}>
            {days.map((day) => (
              <Day key={day.date.getDay()} day={day} {...planning} />
            ))}
          </div>
        </>
      )}
    </div>
  )
})

/** Where the days stand side by side, today and the busy ones get the room. */
function widthsOf(days: CalendarDay[]): CSSProperties {
  // A day with one lesson gets a full share, and a free day that is not today gets 0.55 of a share
  // but at least 88px. The minimum of 0 lets a full column shrink below the width of its content.
  const widths = days.map(({ date, entries }) =>
    entries.length > 0 || isToday(date) ? 'minmax(0, 1fr)' : 'minmax(88px, 0.55fr)',
  )
  // The cast is needed because `CSSProperties` does not know custom properties.
  return { '--ov-week-widths': widths.join(' ') } as CSSProperties
}

/**
 * Compares whole local days, so the time of either side does not matter.
 */
const isToday = (date: Date): boolean => dayjs(today()).isSame(date, 'day')

/** On narrow pages the days stand one below the other, and the wanted one may be far down. */
function bringIntoView(list: HTMLElement | null, weekday: number): void {
  // The list is null while a failure is shown. There are then no children, and nothing is
  // scrolled.
  const days = [...(list?.children ?? [])] as HTMLElement[]
  // Days in one column share their left edge, while days side by side differ in it.
  const isStacked = days[0]?.offsetLeft === days[1]?.offsetLeft
  // Data attributes are strings, so the weekday number is compared as text. It counts from Sunday
  // as 0, whichever day the week starts with. With `nearest`, a day that is fully in view does not
  // move.
  if (isStacked) days.find(({ dataset }) => dataset.weekday === `${weekday}`)?.scrollIntoView({ block: 'nearest' })
}

const Day = observer(function Day({ day, onAddDidClick, onEventDidClick }: Planning & { day: CalendarDay }) {
  const { date, entries } = day
  // The full name serves as the section's label, the heading's tooltip and part of the add
  // button's label, since the visible heading is shortened.
  const name = datesAs({ weekday: 'long', month: 'long', day: 'numeric' }, 'dddd, D MMMM').format(date)
  // Russian calendars write two letters, and the library's short names have three.
  const weekday = dayjs(date).format(dayjs.locale() === 'ru' ? 'dd' : 'ddd')
  return (
    <section
      className="ov-card ov-week__day"
      data-weekday={date.getDay()}
      aria-label={name}
      aria-current={isToday(date) && 'date'}
    >
      <h3 title={name}>
        <span>{weekday}</span> <b className="ov-num">{dayjs(date).format('D')}</b>
      </h3>
      {onAddDidClick && (
        <IconButton
          icon="p-icon-plus"
          label={stringFormat(lang.class.calendar.add, name)}
          onClick={() => onAddDidClick(date)}
        />
      )}
      <ul>
        {entries.map((entry) => (
          <li key={`${entry.event.id} ${entry.event.startDate}`}>
            <Entry entry={entry} onEventDidClick={onEventDidClick} />
          </li>
        ))}
      </ul>
    </section>
  )
})

function Entry({ entry, onEventDidClick }: Planning & { entry: DayEntry }) {
  const texts = lang.class.calendar
  // The formatter takes lists, so the record goes in as a list of one. The event's `id` is
  // therefore 0 for every entry, and a click handler has to tell events apart by `calendarId`. The
  // memo keeps the same object until the record changes.
  const event = useMemo(() => PlannerEventFormatter.formatEventListData([entry.event]).data[0]!, [entry.event])
  // Stays undefined for an event without a type, which then has neither a colour class nor the
  // line with icon and resource.
  const objectType = event.eventType?.toUpperCase()
  const look = { className: clsx('ov-week__entry', objectType && colorOf(objectType)), title: event.toolTip }
  const content = (
    <>
      <small className="ov-week__time ov-num">{describeTime(event, entry)}</small>
      <b>
        <bdi>{event.title}</bdi>
      </b>
      <small>
        <bdi>{event.className}</bdi>
      </small>
      {objectType && (
        <small>
          <span className={iconOf(objectType)} aria-hidden />
          <bdi>{isDelivery(event) ? lang.drive.list.assignmentLabel : event.resourceTitle}</bdi>
        </small>
      )}
      {event.isPublic === false && (
        <small>
          <Icon name="eye-slash" />
          {texts.notShared}
        </small>
      )}
    </>
  )
  // The handler comes first, so whoever can open events gets a button even where a response
  // exists.
  if (onEventDidClick) {
    return (
      <button type="button" {...look} onClick={() => onEventDidClick(event)}>
        {content}
      </button>
    )
  }
  // Without a response there is nothing to link to.
  if (!event.responseId) return <div {...look}>{content}</div>
  return (
    <a {...look} href={`#!/${ROUTES.ASSIGNMENT_RESPONSE}/${event.responseId}`}>
      {content}
    </a>
  )
}

/**
 * Says only what is true of this one day. An assignment from Monday 10:00 to Thursday 08:00 shows
 * its start on Monday and its due time on Thursday. A trip from Saturday to Tuesday 12:00 counts
 * as all day on Monday and shows its end on Tuesday.
 */
function describeTime(event: PlannerEvent, { starts, ends }: DayEntry): string {
  const texts = lang.class.calendar
  const at = (text: string, time: Date) => stringFormat(text, DateFormatter.format(time, 'HOUR'))
  if (starts && ends) return datesAs({ hour: 'numeric', minute: '2-digit' }, 'LT').formatRange(starts, ends)
  if (starts) return at(texts.from, starts)
  if (ends) return at(isDelivery(event) ? texts.due : texts.until, ends)
  // Reached by whole-day events and by the middle days of long ones, as neither carries a time.
  return lang.drive.details.actions.event.label.allDay
}
