/*
 * Draws the month calendar that opens under a date field. `firstDayOfWeek` feeds both the
 * calendar's grid and the weekday row above it, so both must go on using it or the letters stand
 * over the wrong columns. `MonthHeading` reads the state that the surrounding `Calendar` provides.
 * Loading the module also replaces a method on the library's `DateFormatter`, which then holds for
 * every formatter on the page.
 */
import { DateFormatter, startOfWeek, today } from '@internationalized/date'
import { useContext } from 'react'
import {
  Button,
  Calendar,
  CalendarCell,
  CalendarGrid,
  CalendarGridBody,
  CalendarStateContext,
  Dialog,
  Heading,
  useLocale,
} from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { datesAs } from '#foundation/utils/datesAs.ts'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'
import { CoveringPopover } from '../../elements/CoveringPopover.tsx'
import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { raise } from '../../elements/choices/ChoiceList.tsx'

/**
 * Taken out before the replacement below is set; read afterwards, it would be the replacement,
 * calling itself without end.
 */
const { resolvedOptions } = DateFormatter.prototype
/** The library's calendar takes its zone from here, and can't be drawn where that has no name. */
DateFormatter.prototype.resolvedOptions = function (this: DateFormatter) {
  // The method was detached from its object, so it needs `call` to get its formatter back.
  const options = resolvedOptions.call(this)
  return options.timeZone === 'Etc/Unknown' ? { ...options, timeZone: ownTimeZone() } : options
}

/** As on the calendar's own page: browsers think of Brazil at Portuguese. */
const firstDayOfWeek = () => (['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const)[dayjs().startOf('week').day()]

/** The month that opens under a date's field. */
export function CalendarPopover() {
  return (
    <CoveringPopover ref={raise} className={CHOICE_LIST} placement="bottom start" offset={4} containerPadding={8}>
      <Dialog className="ov-calendar">
        <Calendar firstDayOfWeek={firstDayOfWeek()}>
          <div className="ov-calendar__header" data-repeats>
            <Button slot="previous" aria-label={lang.core.list.previous} className="button button-tertiary mod-icon">
              <span className="p-icon-angle-left" aria-hidden="true" />
            </Button>
            <MonthHeading />
            <Button slot="next" aria-label={lang.core.list.next} className="button button-tertiary mod-icon">
              <span className="p-icon-angle-right" aria-hidden="true" />
            </Button>
          </div>
          <CalendarGrid>
            <Weekdays />
            <CalendarGridBody>{(date) => <CalendarCell date={date} className="ov-calendar__day" />}</CalendarGridBody>
          </CalendarGrid>
        </Calendar>
      </Dialog>
    </CoveringPopover>
  )
}

function MonthHeading() {
  // The context is null outside a `Calendar`, so this heading can only be drawn within one.
  const { visibleRange, timeZone } = useContext(CalendarStateContext)!
  const { format } = datesAs({ month: 'long', year: 'numeric' }, 'MMMM YYYY', useLocale().locale)
  // The range starts on the first of the month. Its midnight is taken in the calendar's zone,
  // since that of another zone may still lie in the month before.
  return <Heading>{format(visibleRange.start.toDate(timeZone))}</Heading>
}

/** Each cell below says its weekday itself. */
function Weekdays() {
  const zone = ownTimeZone()
  const { locale } = useLocale()
  // Any week would do, as only the weekday is shown. With Monday first and today Wednesday 14
  // April 2027, this is the 12th, and the seven cells run to the 18th.
  const first = startOfWeek(today(zone), locale, firstDayOfWeek())
  const { format } = datesAs({ weekday: 'narrow' }, 'dd', locale)
  return (
    <thead aria-hidden="true">
      <tr>
        {[0, 1, 2, 3, 4, 5, 6].map((days) => (
          <th key={days}>{format(first.add({ days }).toDate(zone))}</th>
        ))}
      </tr>
    </thead>
  )
}
