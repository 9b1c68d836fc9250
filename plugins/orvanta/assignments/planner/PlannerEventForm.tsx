/*
 * Shows and checks the form in which an event for a class is planned or an assignment is
 * delivered. init and mapFormData fill the fields, and loadEventTypeForm keeps a nested AssignForm
 * in step with the attached item and the class. On saving, a delivery is sent from here; any other
 * event only goes out to the listener, which stores it and calls closeAfter. Unsaved changes are
 * found by comparing the current values with a snapshot, so filling in stored data has to end with
 * a new snapshot.
 */
import type { ReactNode } from 'react'
import { StaffSectionService } from '#classes/class-page/services/StaffSectionService.ts'
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { confirm } from '#drive/details/questions.tsx'
import { FormPanel } from '#drive/FormPanel.ts'
import { showSuccess } from '#drive/notices.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { plain } from '#drive/plain.ts'
import type { RawResource } from '#drive/services/DriveResource.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { ASSIGNMENT_REFUSALS, type TrackerDetails } from '#tenant-server/contract/assignments.ts'
import type { SentEvent } from '#tenant-server/contract/planner.ts'
import { AssignForm } from '../assignments/assign/AssignForm.tsx'
import { ClassAssignService } from '../assignments/services/ClassAssignService.ts'
import { isDelivery } from './calendar/layOutWeek.ts'
import { type PlannerEvent, PlannerEventFormatter } from './events/PlannerEventFormatter.ts'
import { followStart, getRecurrenceString, noRepetition, type Repetition, readRecurrence } from './events/repetition.ts'
import { type ClassChoice, type GivenClass, toClassChoice } from './form/classChoices.ts'
import { EditOccurrencePrompt } from './form/EditOccurrencePrompt.ts'
import { EventFields } from './form/EventFields.tsx'
import { atHour, type EventTimes, findTimeFaults, firstLessonOn, soonestStart } from './form/eventTimes.ts'

type GivenItem = RawResource & { startDate?: number | string; endDate?: number | string }

interface GivenTracker {
  id?: string
  sectionId?: string
  startDate?: number | null
  dueDate?: number | null
}

interface AttachedItem {
  objectId: string
  objectType: string
  name: string
  isProtected: boolean
  isReadOnly: boolean
  driveEntry?: object
}

export interface PlannerEventFormData extends SentEvent {
  start: Date
  end: Date
  className: string
  resourceTitle?: string
  eventTitle?: string
  recurrenceException?: string[]
}

/**
 * The text to show for each field; undefined means that the field is in order.
 */
type Faults = Partial<Record<'title' | 'class' | 'start' | 'end' | 'until', string>>

/** Plans an event for a class, which its listener stores, or delivers an assignment, which it stores itself. */
export class PlannerEventForm extends FormPanel {
  declare selectedResource?: GivenItem
  declare classList?: GivenClass[]
  declare eventFormEditTitle?: string
  declare eventPrimaryActionTxt?: string
  declare calendarConfigs?: { editable?: { destroy?: boolean } }
  declare assignment?: object
  declare assignmentTracker?: GivenTracker

  /** The stored event that is open. */
  declare event?: Partial<PlannerEvent>
  declare title: string
  declare start: number | null
  declare end: number | null
  declare isAllDay: boolean
  declare allDayDateValue: number | null
  declare shareChecked: boolean
  declare repetition: Repetition
  /** The repetition as it was chosen, and where the event began then. */
  declare private chosen: { repetition: Repetition; start: number }
  declare attached?: AttachedItem
  declare offeredClasses?: ClassChoice[]
  /** Why they haven't come. */
  declare classesFailure?: string
  declare selectedClass?: ClassChoice
  declare _noStudentRosterClasses?: boolean
  declare assignForm?: AssignForm
  declare detailsDOM?: HTMLElement
  /** By which the school knows what this form has made, when the answer was lost. */
  declare private draftId: string
  declare private hasOneClass: boolean
  /** Start and end as they last were while both pickers held a date. */
  declare private lastTimes: { start: number; end: number }
  /** Start and end as the form was opened with them. */
  declare private givenTimes: [start: number, end: number]
  /** The teacher has set the end since then. */
  declare private hasChosenEnd: boolean
  declare private snapshot: string
  declare private deliverySnapshot?: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      CALENDAR_START_DATE_CHANGED: 'calendar:start:changed',
      CALENDAR_SAVE_BUTTON_CLICKED: 'calendar:save',
      CALENDAR_DELETE_BUTTON_CLICKED: 'calendar:delete',
      CALENDAR_ASSIGNMENT_EVENT_SAVED: 'calendar:assignment:saved',
    }
  }

  override get elementCls(): string {
    return 'ov-event-form'
  }

  override init({ item, selectedClass, ...options }: { item?: GivenItem; selectedClass?: GivenClass }): void {
    // A selected class becomes the whole list, unless the options bring a list of their own, which
    // is spread later and wins.
    super.init({ selectedResource: item, ...(selectedClass && { classList: [selectedClass] }), ...options })
    this.draftId = generateHouseId()
    this.hasOneClass = selectedClass !== undefined
    // Without a list this stays undefined, which means that the classes have yet to come. An empty
    // list counts as come.
    this.offeredClasses = this.classList && plain(this.classList).map(toClassChoice)
    // The reset selects a class from the offered ones, so it has to follow them. With no item
    // given, its result is what the form opens with.
    this.resetForm()
    const resource = plain(this.selectedResource)
    if (!resource) return
    // The tracker's times go before those of the item. These defaults replace only undefined: a
    // null start becomes the soonest possible one below, and a null due date becomes one day after
    // the start.
    const { startDate = resource.startDate, dueDate = resource.endDate, sectionId } = this.assignmentTracker ?? {}
    const start = dayjs(startDate ?? soonestStart(schoolNow())).startOf('minute')
    this.setTimes(start.valueOf(), (dueDate ? dayjs(dueDate) : start.add(1, 'day')).valueOf())
    this.attached = toAttached(resource, true)
    // The item has to be attached by now, because the choice of a class depends on whether it is
    // an assignment.
    this.selectClass(sectionId)
    this.snapshot = this.values
  }

  override afterRender(): void {
    super.afterRender()
    // Needed even when the classes were given: it then asks for nothing, but makes the delivery's
    // fields, which init doesn't do.
    void this.loadClasses()
    if (!AppConfig.isSISEnabled()) void this.lookForStudentRosters()
  }

  get isEditEvent(): boolean {
    return Boolean(this.event ?? this.deliveryId)
  }

  get isReocurringEvent(): boolean {
    return Boolean(this.event?.recurrenceRule)
  }

  get isReocurrenceException(): boolean {
    // Tests the type, not the truth, so that an id of 0 counts too.
    return typeof this.event?.recurrenceId === 'number'
  }

  /** The tracker that is being changed. */
  get deliveryId(): string | undefined {
    // Opened from the calendar, a delivery is an event whose calendarId is the id of its tracker.
    // Otherwise the tracker itself may have been given.
    return this.event && isDelivery(this.event) ? this.event.calendarId : this.assignmentTracker?.id
  }

  get formHeader(): string {
    const { label } = this.lang.drive.details.actions.event
    if (this.isEditEvent) return this.eventFormEditTitle ?? label.edit
    return this._assignmentSelected ? label.editAssignmentDelivery : label.new
  }

  get classes(): ClassChoice[] {
    const { offeredClasses = [], attached, classList } = this
    const isAssignment = attached?.objectType === 'ASSIGNMENT'
    // Of a given list, choosing such a class offers to drop the assignment.
    return offeredClasses.filter(({ teacherGenerated }) => !(teacherGenerated && isAssignment && !classList))
  }

  /** Whether they have come. What can be attached, and all that is sent, depends on the class. */
  get hasClasses(): boolean {
    return this.offeredClasses !== undefined
  }

  get hideClasses(): boolean {
    return this.classes.length === 0
  }

  get isClassFixed(): boolean {
    return this.hasOneClass || this.deliveryId !== undefined
  }

  get _assignmentSelected(): boolean {
    // An assignment also counts while no class is selected. Who needs the class as well has to
    // check for it, as loadEventTypeForm does.
    return this.attached?.objectType === 'ASSIGNMENT' && !this.selectedClass?.teacherGenerated
  }

  get isRepeatEvent(): boolean {
    return !this._assignmentSelected && !this.isReocurrenceException
  }

  get showDelete(): boolean {
    return this.event !== undefined && Boolean(this.calendarConfigs?.editable?.destroy)
  }

  /** A delivery goes by the name of its assignment. */
  get shownTitle(): string {
    return this._assignmentSelected ? this.attached!.name : this.title
  }

  get times(): EventTimes {
    const { start, end, allDayDateValue } = this
    // A delivery has hours even if the event was all-day. The tick itself is kept, and counts
    // again once the assignment is taken off.
    return { start, end, allDayDateValue, isAllDay: this.isAllDay && !this._assignmentSelected }
  }

  /** What is wrong, from the first attempt to save on. */
  get faults(): Faults {
    if (!this.wasSubmitted) return {}
    const texts = this.lang.drive.details.actions.event
    const { frequency, repeatEnd, until } = this.repetition
    const repeats = this.isRepeatEvent && frequency !== 'NEVER'
    const { start, end } = findTimeFaults({ ...this.times, repeats }, this.isEditEvent ? this.givenTimes : [])
    // Below, a missing last day is read as 0, which lies before the first day and so gives the
    // same fault as one that is too early.
    const hasLastDay = repeats && repeatEnd === 'until'
    return {
      title: this.shownTitle.trim() ? undefined : texts.titleErrorMessage,
      class: this.selectedClass ? undefined : texts.classRequired,
      start: start && texts[start],
      end: end && texts[end],
      until: hasLastDay && (until ?? 0) < this.firstDay ? texts.invalidLastDay : undefined,
    }
  }

  override isDirty(): boolean {
    if (this.isDestroyed) return false
    // Until the delivery's fields have loaded there is no snapshot of them, so their arrival is no
    // change.
    const isDeliveryChanged = this.deliverySnapshot && this.deliverySnapshot !== this.deliveryValues
    return this.snapshot !== this.values || Boolean(isDeliveryChanged)
  }

  resetForm(): void {
    const { start, end } = firstLessonOn(schoolNow())
    // The event and the item go first: the class is selected by the item, and the snapshot at the
    // end compares that class with the event's.
    Object.assign(this, { event: undefined, attached: undefined, wasSubmitted: false })
    Object.assign(this, { title: '', isAllDay: false, shareChecked: true })
    this.setTimes(start, end)
    this.selectClass()
    this.snapshot = this.values
  }

  /** An event with a title is edited; one without is a new event at its start. */
  mapFormData(given: Partial<PlannerEvent> & { start: Date }): void {
    const event = PlannerEventFormatter.pluckProperties(given)
    const { title, end, isAllDay = false, eventId, eventType, recurrenceRule } = event
    // Clears what an earlier event has left, such as its item, which an event without a title
    // wouldn't overwrite.
    this.resetForm()
    const start = given.start.getTime()
    // An all-day event gets the hours of a first lesson, for the case that it is given hours
    // later. An event without an end lasts an hour: 9:00 becomes 9:00 to 10:00.
    const times = isAllDay ? firstLessonOn(start) : { start, end: (end ?? dayjs(start).add(1, 'hour')).valueOf() }
    // This also removes any repetition, so the event's own rule can only be read in after it.
    this.setTimes(times.start, times.end)
    this.trigger(this.EVENTS.CALENDAR_START_DATE_CHANGED, { data: given.start })
    if (title) {
      Object.assign(this, { event, title, isAllDay, shareChecked: Boolean(event.isPublic) })
      const item = { objectId: eventId, name: event.resourceTitle, protectedObject: event.eventProtected }
      this.attached = eventId ? toAttached({ ...item, objectType: eventType?.toUpperCase() }, true) : undefined
      if (recurrenceRule) this.repeat(readRecurrence(recurrenceRule, start, this.timeZone))
      this.selectClass(event.unitId)
    }
    // Has to come before the delivery loads: takeStoredTimes accepts the stored times only while
    // the values still equal this snapshot.
    this.snapshot = this.values
    this.loadEventTypeForm()
  }

  getFormData(): PlannerEventFormData {
    const { event, attached, timeZone } = this
    const { isAllDay } = this.times
    const day = this.allDayDateValue ?? atHour(schoolNow(), 0)
    // Taken from lastTimes because start and end are null while a picker is empty. An all-day
    // event begins and ends on the same day.
    const [start, end] = [
      new Date(isAllDay ? day : this.lastTimes.start),
      new Date(isAllDay ? day : this.lastTimes.end),
    ]
    // Until a class is selected, the stored event's unitId stands in, so that one day of a series
    // can be deleted before the classes come. occurrenceStart is the stored start, not the edited
    // one, because it has to name the occurrence as the series knows it.
    return {
      calendarId: event?.calendarId,
      draftId: this.draftId,
      lastUpdatedOn: event?.lastUpdatedOn,
      title: this.shownTitle.trim(),
      unitId: this.selectedClass?.id ?? event?.unitId ?? '',
      className: this.selectedClass?.title ?? '',
      start,
      end,
      startDate: writeTime(start, isAllDay),
      endDate: writeTime(end, isAllDay),
      isAllDay,
      isPublic: this.shareChecked,
      timeZone,
      eventId: attached?.objectId,
      resourceTitle: attached?.name,
      eventTitle: attached?.name,
      recurrenceRule: this.getRecurrenceString() || undefined,
      occurrenceStart: event?.recurrenceRule ? writeTime(event.start!, event.isAllDay) : undefined,
      seriesStart: event?.seriesStart,
    }
  }

  getRecurrenceString(): string {
    return this.isRepeatEvent ? getRecurrenceString(this.repetition, this.timeZone) : ''
  }

  /** The series' exceptions with the open occurrence among them. */
  getRecurrenceException({ occurrenceStart }: PlannerEventFormData): string[] {
    // occurrenceStart is set only for an event with a recurrence rule, so this may be called only
    // for a series.
    return [...(this.event?.recurrenceException ?? []), occurrenceStart!]
  }

  repeat(changes: Partial<Repetition>): void {
    // Always a new object: `chosen` holds on to it as the starting point for moveStart, which
    // replaces `repetition` at each move.
    this.repetition = { ...this.repetition, ...changes }
    this.chosen = { repetition: this.repetition, start: this.lastTimes.start }
  }

  /** The end of an event keeps its distance; a due date stays. */
  moveStart(start: number | null): void {
    this.start = start
    // The picker was emptied. lastTimes keeps the old start, so the next date still finds the
    // length of the event.
    if (start === null) return
    const before = this.lastTimes
    // An event from 9:00 to 10:00 that moves to 11:00 ends at 12:00. For a delivery, the due date
    // is kept as it last was.
    const end = this._assignmentSelected ? before.end : start + before.end - before.start
    this.lastTimes = { start, end }
    if (!this._assignmentSelected) this.end = end
    this.allDayDateValue = atHour(start, 0)
    // From the days that were chosen: those on which the event has stood in between are nobody's wish.
    this.repetition = followStart(this.chosen.repetition, this.chosen.start, start)
    if (!this.isEditEvent) this.trigger(this.EVENTS.CALENDAR_START_DATE_CHANGED, { data: new Date(start) })
  }

  moveEnd(end: number | null): void {
    // Emptying the end counts as a choice too, so attach won't fill it in.
    Object.assign(this, { end, hasChosenEnd: true })
    if (end !== null) this.lastTimes = { ...this.lastTimes, end }
  }

  /** The day of an all-day event. Its hours go along, for when it gets them back. */
  moveDay(day: number | null): void {
    this.allDayDateValue = day
    const start = dayjs(this.lastTimes.start)
    // With a last start at 9:00, choosing the 10th gives the 10th at 9:00. Emptying the day leaves
    // the hours alone.
    if (day !== null) this.moveStart(dayjs(day).hour(start.hour()).minute(start.minute()).valueOf())
  }

  async chooseClass(choice: ClassChoice): Promise<void> {
    if (choice.teacherGenerated && this.attached?.objectType === 'ASSIGNMENT') {
      const texts = this.lang.drive.details.actions.event
      const [yesText, noText] = [texts.assignmentsUnavailableContinue, texts.assignmentsUnavailableCancel]
      // A no leaves both the class and the assignment as they were.
      if (!(await confirm({ msg: texts.assignmentsUnavailableWarning, yesText, noText }))) return
      // Has to happen while the old class is still selected. With the new one the form would no
      // longer count as a delivery, attach would see no change of kind, and the due date would
      // stay as the event's end.
      this.attach(undefined)
    }
    this.selectedClass = choice
    this.loadEventTypeForm()
  }

  /** Lets the teacher choose the item in the drive. */
  browse(): void {
    // Compared with false, so that assignments aren't offered while no class is selected.
    const takesAssignments = this.selectedClass?.teacherGenerated === false && !this.isReocurringEvent
    const types = ['ASSESSMENT', 'LESSON', 'CATEGORY', ...(takesAssignments ? ['ASSIGNMENT'] : [])]
    const dialog = new ResourceSelectDialog({
      title: this.lang.drive.details.actions.event.label.selectResource,
      selectable: 'single',
      selectableFilters: types,
      contentFilters: [...types, 'MICRO_COMMUNITY'],
      useContentFilters: true,
      providerFilters: [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.MICRO_COMMUNITY],
    })
    dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item: RawResource }) => this.attach(plain(item)))
    this.prompt(dialog)
  }

  /** Homework takes a day, an event as long as when the form was opened, unless the teacher has chosen the end. */
  attach(item: RawResource | undefined): void {
    const wasDelivery = this._assignmentSelected
    this.attached = item && toAttached(item, false)
    const isDelivery = this._assignmentSelected
    // Only a change of kind touches the end; one assignment in place of another keeps the due
    // date. An event on the 8th from 9:00 to 10:00 becomes due on the 9th at 9:00, and ends at
    // 10:00 again when the assignment is taken off.
    if (isDelivery !== wasDelivery && !this.hasChosenEnd) {
      const { start } = this.lastTimes
      const [givenStart, givenEnd] = this.givenTimes
      const end = isDelivery ? dayjs(start).add(1, 'day').valueOf() : start + givenEnd - givenStart
      Object.assign(this, { end, lastTimes: { start, end } })
    }
    this.loadEventTypeForm()
  }

  /** Shows or removes the fields of a delivery. */
  loadEventTypeForm(): void {
    const { attached, selectedClass, deliveryId } = this
    // Forgotten first, so that the fields don't count as changed while they load.
    this.deliverySnapshot = undefined
    if (!this._assignmentSelected || !selectedClass || !this.detailsDOM) {
      this.assignForm?.destroy()
      this.assignForm = undefined
      return
    }
    // An AssignForm that is already there is kept, with what it holds, and gets the current class
    // through reload.
    const assignForm =
      this.assignForm ??
      new AssignForm({
        eventId: attached!.objectId,
        selectedClass,
        assignmentTracker: plain(this.assignmentTracker),
        assignment: plain(this.assignment) ?? attached!.driveEntry,
      })
    // Bound only to a new form. Binding again on each call would answer each of its events several
    // times.
    if (!this.assignForm) {
      const { PROMPT, TRACKER_INFO_LOADED } = assignForm.EVENTS
      assignForm.bind(PROMPT, ({ panel }: { panel: FormPanel }) => this.prompt(panel))
      assignForm.bind(TRACKER_INFO_LOADED, (loaded: { assignmentTracker: TrackerDetails }) =>
        this.takeStoredTimes(loaded.assignmentTracker),
      )
    }
    this.assignForm = assignForm
    void assignForm.render(this.detailsDOM).then(async () => {
      await assignForm.reload(deliveryId, selectedClass)
      // Meanwhile another call may have removed or replaced the form, and the snapshot must belong
      // to the one in use.
      if (this.assignForm === assignForm) this.deliverySnapshot = this.deliveryValues
    })
  }

  async _saveCalendarEvent(): Promise<void> {
    if (this.isBusy) return
    // Has to be set before the faults are read, since they are empty until then.
    this.wasSubmitted = true
    // The delivery is checked first and in any case, so that its faults show together with those
    // of the event.
    const isDeliverySound = this.assignForm?.validate() ?? true
    if (!isDeliverySound || Object.values(this.faults).some(Boolean)) {
      // The messages appear only with the next render, so the search for the first one waits for a
      // frame.
      requestAnimationFrame(() => this.element?.querySelector('.help-block.error')?.scrollIntoView({ block: 'center' }))
      return
    }
    const data = this.getFormData()
    if (this.assignForm) return this.deliver(this.assignForm, data)
    const reach = this.isReocurringEvent ? await this.askReach(false) : 'series'
    // The question was closed without an answer, so nothing is saved.
    if (!reach) return
    // For a whole series, or an event that doesn't repeat, this is false and adds nothing to the
    // data.
    const apart = reach === 'occurrence' && {
      recurrenceException: this.getRecurrenceException(data),
      isEditOccurrence: true,
    }
    this.trigger(this.EVENTS.CALENDAR_SAVE_BUTTON_CLICKED, { data: { ...data, ...apart }, isUpdate: this.isEditEvent })
  }

  async deleteEvent(): Promise<void> {
    if (this.isBusy) return
    const { CALENDAR_SAVE_BUTTON_CLICKED, CALENDAR_DELETE_BUTTON_CLICKED } = this.EVENTS
    const data = this.getFormData()
    const id = data.calendarId
    if (this.isReocurringEvent) {
      const reach = await this.askReach(true)
      if (reach === 'series') this.trigger(CALENDAR_DELETE_BUTTON_CLICKED, { id })
      if (reach !== 'occurrence') return
      // The stored title goes along, so that a title typed meanwhile isn't saved by deleting one
      // day.
      const rest = { title: this.event!.title, recurrenceException: this.getRecurrenceException(data) }
      // One day is deleted by saving the series with one more exception, hence the save event and
      // not the delete event.
      this.trigger(CALENDAR_SAVE_BUTTON_CLICKED, {
        data: { ...data, ...rest, isDeleteOccurrence: true },
        isUpdate: true,
      })
      return
    }
    const texts = this.lang.drive.details.actions.event
    const isAssignment = this.deliveryId !== undefined
    const msg = isAssignment ? texts.deleteAssignmentMsg : texts.deleteMsg
    const [title, yesText, noText] = [texts.label.deleteEvent, texts.deleteBtn, texts.cancelBtn]
    if (await confirm({ title, msg, yesText, noText, isFinal: true })) {
      this.trigger(CALENDAR_DELETE_BUTTON_CLICKED, {
        id,
        data,
        isAssignment,
        isEventException: this.isReocurrenceException,
      })
    }
  }

  /** For the listener: the form is busy while it stores, and closes if that has worked. */
  closeAfter(store: () => Promise<unknown>, failureText: string): Promise<void> {
    // If storing fails, close is skipped and the form stays open with what was entered.
    return this.submit(() => store().then(() => this.close()), failureText)
  }

  override _tplContent(): ReactNode {
    // The submit button waits for the classes, and for the delivery's fields while they load, so
    // that nothing goes out without its class or its students.
    return (
      <PanelFrame
        {...this.frame}
        title={this.formHeader}
        submitText={this.eventPrimaryActionTxt ?? this.submitText}
        canSubmit={this.hasClasses && this.assignForm?.state !== 'loading'}
        onSubmit={this.proxy(this._saveCalendarEvent)}
      >
        <EventFields form={this} />
      </PanelFrame>
    )
  }

  /** On which the event begins; of a series its first day, whichever lesson is open. */
  private get firstDay(): number {
    const { event, lastTimes } = this
    // The distance from the first lesson to the open one. If the series began on the 1st and the
    // lesson of the 10th is open, that is nine days; moved to the 11th, the series begins on the
    // 2nd.
    const sinceThen = event?.seriesStart ? Number(event.start) - dayjs(event.seriesStart).valueOf() : 0
    return atHour(lastTimes.start - sinceThen, 0)
  }

  private get submitText(): string {
    const { actions, form } = this.lang.drive.details
    return this._assignmentSelected && !this.deliveryId ? actions.deliver : form.saveBtn
  }

  private get timeZone(): string {
    return this.event?.timeZone ?? ownTimeZone()
  }

  /** A class that has come late, and was chosen by nobody, is no change. */
  private get values(): string {
    const { title, times, shareChecked, attached, selectedClass } = this
    // The class that the form selects by itself: that of the event or the tracker, else the first
    // one. Only another class counts as a change, so going from none to this one leaves the values
    // equal.
    const usualId = this.event?.unitId ?? this.assignmentTracker?.sectionId ?? this.classes[0]?.id
    const isOtherClass = selectedClass !== undefined && selectedClass.id !== usualId
    return JSON.stringify([title, times, shareChecked, attached?.objectId, isOtherClass, this.getRecurrenceString()])
  }

  private get deliveryValues(): string {
    return JSON.stringify(this.assignForm?.getFormData())
  }

  private setTimes(start: number, end: number): void {
    Object.assign(this, { start, end, lastTimes: { start, end }, allDayDateValue: atHour(start, 0) })
    Object.assign(this, { givenTimes: [start, end], hasChosenEnd: false })
    // Comes last, because repeat notes the start from lastTimes as the point from which the chosen
    // days are counted.
    this.repeat(noRepetition(start))
  }

  /** Since the calendar was read, a colleague may have given the delivery other times. Saving would undo that. */
  private takeStoredTimes({ startDate, dueDate }: TrackerDetails): void {
    // Once something has been changed here, the stored times no longer replace what is in the
    // form.
    if (this.snapshot !== this.values) return
    this.setTimes(startDate, dueDate)
    // Otherwise the times just taken over would look like a change by the teacher.
    this.snapshot = this.values
  }

  private selectClass(id?: string): void {
    const { classes } = this
    const isAssignment = this.attached?.objectType === 'ASSIGNMENT'
    // An id that isn't among the classes selects none, which shows as a fault on saving. Without
    // an id the first class is taken, for an assignment the first that isn't teacherGenerated.
    this.selectedClass = classes.find((one) => (id ? one.id === id : !(isAssignment && one.teacherGenerated)))
  }

  async loadClasses(): Promise<void> {
    this.classesFailure = undefined
    try {
      // Asks only while there are no classes, so a call after a failure tries again and one after
      // a success doesn't. An answer without data gives an empty list, which counts as come.
      this.offeredClasses ??=
        (await ClassAssignService.getMyClasses(UserContext.isStudent())).data?.map(toClassChoice) ?? []
    } catch (failure) {
      this.classesFailure = explain(failure, this.lang.drive.details.actions.classesError)
    }
    // After a failure the classes are still undefined, so the form keeps waiting and can ask
    // again.
    if (this.isDestroyed || !this.hasClasses) return
    this.selectClass(this.event?.unitId ?? this.assignmentTracker?.sectionId)
    this.loadEventTypeForm()
  }

  private async lookForStudentRosters(): Promise<void> {
    try {
      const sections = await StaffSectionService.getLoggedInUserSections([AppConfig.getStudentRosterID()])
      this._noStudentRosterClasses = sections.length === 0
    } catch (error) {
      ErrorLog.error('PlannerEventForm -> lookForStudentRosters', error)
    }
  }

  /** A second press, while the question is open, asks nothing. */
  private async askReach(isDeleting: boolean) {
    this.isBusy = true
    const prompt = new EditOccurrencePrompt({ isDeleting })
    // Closes the question if the form goes away while it is open. Once it is answered, forget
    // takes this back.
    const forget = this.untilDestroyed(() => prompt.closeWindow())
    const reach = await prompt.ask()
    forget()
    this.isBusy = false
    return reach
  }

  private deliver(assignForm: AssignForm, data: PlannerEventFormData): Promise<void> {
    const { success, successLater, changed, failure } = this.lang.drive.details.actions.event.assignToClass
    const isUpdate = this.isEditEvent
    // One event becomes one delivery, also where two windows have it open.
    const plannedId = this.deliveryId ? undefined : this.event?.calendarId
    return this.closeAfter(async () => {
      // What comes after the first spread overrides the nested form's own fields, so the ids and
      // times that are sent are those of this form.
      const { assignmentTrackerId: id } = await ClassAssignService.assignToClass({
        ...assignForm.getFormData(),
        ...(plannedId && { lastUpdatedOn: 0 }),
        id: this.deliveryId ?? null,
        draftId: plannedId ?? this.draftId,
        assignmentId: data.eventId!,
        startDate: data.start.getTime(),
        dueDate: data.end.getTime(),
      }).catch(async (refusal) => {
        // One who has left would hold it back from all, again and again.
        if (hasError(refusal, ASSIGNMENT_REFUSALS.students)) await assignForm.followRoster().catch(() => undefined)
        // The first refusal is passed on even if reading the roster has failed as well, so the
        // form stays open and the teacher learns why.
        throw refusal
      })
      // Taken before the form closes, so that isDirty no longer finds anything unsaved.
      this.snapshot = this.values
      this.deliverySnapshot = undefined
      // A start that is still to come gets the text for later, one that has passed or is right now
      // gets the usual one.
      const delivered = data.start.getTime() > schoolNow() ? successLater : success
      showSuccess(this.deliveryId ? changed : stringFormat(delivered, data.className, dayjs(data.start).format('lll')))
      this.trigger(this.EVENTS.CALENDAR_ASSIGNMENT_EVENT_SAVED, { data: { ...data, id, calendarId: id }, isUpdate })
    }, failure)
  }
}

function toAttached(item: RawResource, isReadOnly: boolean): AttachedItem {
  // The defaults replace only undefined. An item without objectId goes by its id, and one without
  // a name by its title.
  const { objectId = item.id ?? '', objectType = '', name = item.title ?? '', protectedObject, driveEntry } = item
  return { objectId, objectType, name, isProtected: Boolean(protectedObject), isReadOnly, driveEntry }
}

/**
 * An all-day date is written as the local calendar day, such as 2027-02-08. toISOString would turn
 * midnight into UTC, which east of Greenwich is still the day before.
 */
const writeTime = (time: Date, isAllDay?: boolean) => (isAllDay ? dayjs(time).format('YYYY-MM-DD') : time.toISOString())
