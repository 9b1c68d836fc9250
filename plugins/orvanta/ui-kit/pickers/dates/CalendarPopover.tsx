import { Button, Calendar, CalendarCell, CalendarGrid, Dialog, Heading, Popover } from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { raise } from '../../elements/choices/ChoiceList.tsx'

/** The month that opens under a date's field. */
export function CalendarPopover() {
  return (
    <Popover ref={raise} className={CHOICE_LIST} placement="bottom start" offset={4} containerPadding={8}>
      <Dialog className="ov-calendar">
        <Calendar>
          <div className="ov-calendar__header">
            <Button slot="previous" aria-label={lang.core.list.previous} className="button button-tertiary mod-icon">
              <span className="p-icon-angle-left" aria-hidden="true" />
            </Button>
            <Heading />
            <Button slot="next" aria-label={lang.core.list.next} className="button button-tertiary mod-icon">
              <span className="p-icon-angle-right" aria-hidden="true" />
            </Button>
          </div>
          <CalendarGrid>{(date) => <CalendarCell date={date} className="ov-calendar__day" />}</CalendarGrid>
        </Calendar>
      </Dialog>
    </Popover>
  )
}
