/** The greatest interval of a series, and the most occurrences that it can count to. */
export const MOST_REPEATS = 999
export const LONGEST_EVENT_TITLE = 200
/** In days. An event that repeats each day stands as often on each. */
export const LONGEST_REPEATED = 31
/** Pages count a series from its start, so neither it nor the week on show may lie far off. */
export const PLANNED_TIME = { min: Date.UTC(2000, 0, 2), max: Date.UTC(2099, 11, 30) }

/** In the order of `Date.getDay`. */
export const WEEKDAYS = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA'] as const
export type Weekday = (typeof WEEKDAYS)[number]

/** An event, a whole series, or the delivery of an assignment. */
export interface PlannerEventRecord {
  /** Of a delivery, its tracker's. */
  id: string
  title: string
  /** A moment in ISO 8601; of an all-day event only its day, "2027-03-15". */
  startDate: string
  endDate: string
  isAllDay?: boolean
  /** A series keeps its hours on the clocks of this zone. */
  timeZone?: string
  isPublic?: boolean
  /** The class. */
  unitId?: string
  unitType?: string
  unitTitle?: string
  /** The attached item: its object's id, its type in small letters, and its name. */
  eventId?: string
  eventType?: string
  eventTitle?: string
  eventProtected?: boolean
  hasAssessment?: boolean
  recurrenceRule?: string
  /** Where the series begins. Pages that list its occurrences note it with each. */
  seriesStart?: string
  /** The starts that the series leaves out, written as `startDate` is. */
  recurrenceException?: string[]
  /** Of an occurrence that was changed by itself: its former start in milliseconds, and its series. */
  recurrenceId?: number
  recurrenceHeadId?: string
  unitTrackerStatus?: string
  /** When it was saved last; 0 for one that was only made. */
  lastUpdatedOn?: number
  /** The reader's own response to a delivery. */
  responseId?: string
}

/** What a page asks to have stored. */
export interface SentEvent {
  /** None for a new event. */
  calendarId?: string
  /** A second request with the same one makes no second event. */
  draftId?: string
  /** That of the event as it was opened. */
  lastUpdatedOn?: number
  title: string
  unitId: string
  startDate: string
  endDate: string
  isAllDay: boolean
  isPublic: boolean
  timeZone: string
  eventId?: string
  recurrenceRule?: string
  /** Of a series: where the occurrence that was opened began before the change. */
  occurrenceStart?: string
  /** Where the series itself began then. */
  seriesStart?: string
  isEditOccurrence?: boolean
  isDeleteOccurrence?: boolean
}
