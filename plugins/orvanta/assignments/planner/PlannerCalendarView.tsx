/*
 * Shows a week of events and lets anyone but a student plan in it. The Week made in init feeds
 * WeekView, and a click there opens the form. The form reports what was decided as events, and
 * listenTo answers them by calling the services, then loading the week again. A delivery has
 * already been stored by the form when its event arrives, so here the week only follows it.
 */
import { reaction } from 'mobx'
import { ClassModule, viewOf } from '#classes/class-page/shell/ClassModule.tsx'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { today } from '#foundation/utils/schoolClock.ts'
import { AssignmentTrackerService } from '../assignments/services/AssignmentTrackerService.ts'
import { isDelivery } from './calendar/layOutWeek.ts'
import { Week } from './calendar/Week.ts'
import { WeekView } from './calendar/WeekView.tsx'
import type { PlannerEvent } from './events/PlannerEventFormatter.ts'
import { PlannerService } from './events/PlannerService.ts'
import { firstLessonOn } from './form/eventTimes.ts'
import type { PlannerEventForm, PlannerEventFormData } from './PlannerEventForm.tsx'

type Opened = Partial<PlannerEvent> & { start: Date }
type Saved = { data: PlannerEventFormData }

/** A week of all the user's classes. Teachers plan in it, students read. */
export class PlannerCalendarView extends ClassModule {
  declare week: Week
  declare private isOpening?: boolean

  override init(options: object): void {
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, hideRightColumn: true, ...options })
    this.week = new Week()
  }

  override afterRender(): void {
    super.afterRender()
    // For a student this is false, and spreading false adds no props, so WeekView gets no
    // handlers.
    const planning = !UserContext.isStudent() && {
      onAddDidClick: (day: Date) => this.openForm({ start: new Date(firstLessonOn(day).start) }),
      onEventDidClick: (event: PlannerEvent) => this.openForm(event),
    }
    this.renderTitle(() => this.lang.class.tree.calendar)
    void this.renderCenter(viewOf(() => <WeekView week={this.week} {...planning} />))
    void this.week.load()
    this.untilDestroyed(onPageReturn(this.week.catchUp))
    // Who has today on show sees tomorrow's week in the morning.
    this.untilDestroyed(reaction(today, (day, before) => this.week.day === before && this.week.show(day)))
  }

  private async openForm(event: Opened): Promise<void> {
    // The import below takes time, in which a second click may come: isOpening covers that, and
    // the stack covers a prompt that is already open.
    if (this.isOpening || this.promptableStack.length > 0) return
    this.isOpening = true
    try {
      // Students need none of it.
      const { PlannerEventForm } = await import('./PlannerEventForm.tsx')
      // The view may have gone while the form's code was loading.
      if (this.isDestroyed) return
      const form = new PlannerEventForm({ calendarConfigs: { editable: { destroy: true } } })
      form.mapFormData(event)
      this.listenTo(form, event)
      await this.prompt(form)
    } catch (failure) {
      showRefusal(failure, this.lang.class.tree.loadError)
    } finally {
      // Also after a failure, or else each later click would be ignored.
      this.isOpening = false
    }
  }

  private listenTo(form: PlannerEventForm, opened: Opened): void {
    const { saveError, deleteError } = this.lang.class.calendar
    const { EVENTS } = form
    form.bind(EVENTS.CALENDAR_SAVE_BUTTON_CLICKED, ({ data }: Saved) => {
      // Where one occurrence is deleted, the week shows the day it was opened at, since the start
      // in the form may have been changed before.
      const save = () => PlannerService.saveEvent(data).then(() => this.follow(data.isDeleteOccurrence ? opened : data))
      void form.closeAfter(save, data.isDeleteOccurrence ? deleteError : saveError)
    })
    form.bind(EVENTS.CALENDAR_DELETE_BUTTON_CLICKED, ({ id, isAssignment }: { id: string; isAssignment?: boolean }) => {
      const remove = isAssignment ? AssignmentTrackerService.deleteAssignmentTracker : PlannerService.deleteEvent
      void form.closeAfter(() => remove(id).then(() => this.week.load()), deleteError)
    })
    form.bind(EVENTS.CALENDAR_ASSIGNMENT_EVENT_SAVED, async ({ data }: Saved) => {
      // The delivery takes the place of the event that it was made from.
      if (opened.calendarId && !isDelivery(opened))
        await PlannerService.deleteEvent(opened.calendarId).catch((failure) => showRefusal(failure, deleteError))
      // The week goes to whichever date was moved: a due date put from the 12th to the 19th shows
      // the 19th, otherwise the start is shown. Numbers are compared because two Date objects are
      // never equal by identity.
      const isDueMoved = isDelivery(opened) && Number(data.end) !== Number(opened.end)
      void this.follow({ start: isDueMoved ? data.end : data.start })
    })
  }

  private follow({ start }: { start: Date }): Promise<void> {
    // load takes no date, so the week has to be chosen first.
    this.week.show(start)
    return this.week.load()
  }
}
