/*
 * Declares the planner's three routes: reading a span, saving and deleting. Bodies are checked and
 * normalised here, while rights to an event and its class are settled in `saveEvent` and
 * `requireEvent`. Reading merges two sources for each of the user's classes, stored events and
 * assignment deliveries, into records of one type.
 */
import { z } from 'zod'
import { DAY, isDay } from '#assignments/planner/events/wallClock.ts'
import { LONGEST_EVENT_TITLE, PLANNED_TIME, type PlannerEventRecord } from '../../../contract/planner.ts'
import { id, line, loadedOn, name } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { findOwnClasses } from '../classes/records.ts'
import { requireTaught } from '../classes/rights.ts'
import { isTimeZone } from '../reports/intervals.ts'
import { listDeliveries } from './listDeliveries.ts'
import { findEvent, requireEvent, selectEvents, toWire } from './records.ts'
import { isSoundRule } from './rules.ts'
import { saveEvent } from './saveEvent.ts'

/**
 * An offset or Z is required, since a bare local time would depend on the server's zone.
 */
const moment = z.iso.datetime({ offset: true })

/** Moments are brought to one form, in which they compare as texts. */
const momentOrDay = z
  .union([moment, z.iso.date()])
  .refine((text) => Date.parse(text) >= PLANNED_TIME.min - DAY && Date.parse(text) <= PLANNED_TIME.max + DAY)
  .transform((text) => (isDay(text) ? text : new Date(text).toISOString()))

/** The calendar of a user's classes. */
export const planner = resource({
  /** Series come whole, and all-day events with a margin: the page knows which of them fall into its week. */
  'POST /planner/findEvents': {
    access: 'signed-in',
    body: { from: moment, to: moment },
    answer: (call): PlannerEventRecord[] => {
      const { db, user, body } = call
      const [from, to] = [Date.parse(body.from), Date.parse(body.to)]
      // Stored starts and ends are days or ISO moments, and a plain day compares with both as
      // text. The span from 1 March to 1 May asks for ends from `2027-02-28` and starts before
      // `2027-05-03`.
      const dayOf = (time: number) => new Date(time).toISOString().slice(0, 10)
      const visible = user.type === 'STUDENT' ? 'AND is_public' : ''
      // `ends` is the end of a series' first occurrence and says nothing about its last, so a rule
      // lets a row in whatever its end.
      return findOwnClasses(db, user).flatMap((section) => [
        ...selectEvents(
          db,
          `class_id = ? AND starts < ? AND (rule IS NOT NULL OR ends >= ?) ${visible} ORDER BY starts`,
          section.id,
          dayOf(to + 2 * DAY),
          dayOf(from - DAY),
        ).map((event) => toWire(db, event, section.displayName)),
        ...listDeliveries(call, section, from, to),
      ])
    },
  },
  'POST /planner/saveEvent': {
    access: 'staff',
    body: {
      calendarId: id.optional(),
      draftId: line.optional(),
      lastUpdatedOn: loadedOn,
      title: name(LONGEST_EVENT_TITLE),
      unitId: id,
      startDate: momentOrDay,
      endDate: momentOrDay,
      isAllDay: z.boolean().default(false),
      isPublic: z.boolean().default(false),
      timeZone: line.refine(isTimeZone),
      eventId: id.optional(),
      recurrenceRule: line.refine(isSoundRule).optional(),
      occurrenceStart: momentOrDay.optional(),
      seriesStart: momentOrDay.optional(),
      isEditOccurrence: z.boolean().optional(),
      isDeleteOccurrence: z.boolean().optional(),
    },
    answer: (call) => {
      // The class is read from the stored event, and its name is needed for the answer.
      const event = saveEvent(call, call.body)
      return toWire(call.db, event, requireTaught(call, event.classId).displayName)
    },
  },
  /** A series takes along the occurrences that were changed by themselves. */
  'POST /planner/deleteEvent': {
    access: 'staff',
    body: { calendarId: id },
    answer: (call) => {
      // `requireEvent` would refuse a missing event like a forbidden one, so its absence is
      // checked first and passes quietly.
      const event = findEvent(call.db, call.body.calendarId)
      // A colleague may have been quicker.
      if (event) call.db.run('DELETE FROM planner_event WHERE id = ?', requireEvent(call, event.id).id)
    },
  },
})
