/*
 * Moves planner events between the `planner_event` table, the `StoredEvent` used in the server and
 * the record sent to pages. Reads go through `selectEvents`, which undoes what `writeEvent` does
 * to flags and exceptions. `toWire` adds the linked drive item at the time of asking, so a renamed
 * or deleted item shows at once.
 */
import { isDay } from '#assignments/planner/events/wallClock.ts'
import type { PlannerEventRecord } from '../../../contract/planner.ts'
import type { Store } from '../../store/Store.ts'
import { withFlags } from '../../store/withFlags.ts'
import { type Asking, denied, teachesClass } from '../classes/rights.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { withDate } from '../saves/lastSaves.ts'

/**
 * A single event, a series, or an occurrence that was changed by itself. A series has a `rule`; a
 * changed occurrence has a `headId` and no rule.
 */
export interface StoredEvent {
  id: string
  classId: string
  title: string
  /**
   * A plain day for an all-day event, otherwise an ISO moment in UTC. This form alone tells the
   * two apart.
   */
  starts: string
  ends: string
  timeZone: string
  isPublic: boolean
  itemId: string | null
  rule: string | null
  /**
   * Starts of the occurrences that the series leaves out, in the same form as `starts`, because
   * they are compared as text.
   */
  exceptions: string[]
  headId: string | null
  /**
   * The start that the occurrence had in its series, in milliseconds, even after it has moved.
   */
  recurrenceId: number | null
}

/**
 * `where` becomes part of the SQL as it stands, so callers pass fixed text and bind what varies
 * through `values`.
 */
export function selectEvents(db: Store, where: string, ...values: string[]): StoredEvent[] {
  return db
    .all<{ exceptions: string }>(
      `SELECT id, class_id AS classId, title, starts, ends, time_zone AS timeZone, is_public AS isPublic,
         item_id AS itemId, rule, exceptions, head_id AS headId, recurrence_id AS recurrenceId
       FROM planner_event WHERE ${where}`,
      ...values,
    )
    .map((row) => ({ ...withFlags<StoredEvent>(row, 'isPublic'), exceptions: JSON.parse(row.exceptions) }))
}

export const findEvent = (db: Store, id: string): StoredEvent | undefined => selectEvents(db, 'id = ?', id)[0]

/** An event for a teacher of its class. */
export function requireEvent({ db, user }: Asking, id: string): StoredEvent {
  const event = findEvent(db, id)
  // A missing event and one of a class that the user doesn't teach are refused alike.
  if (!event || !teachesClass(db, user.id, event.classId)) throw denied()
  return event
}

/**
 * Inserts, or overwrites the row with the same id. An update leaves `time_zone`, `head_id` and
 * `recurrence_id` as stored, so a change to those in `event` would be returned but not saved.
 */
export function writeEvent(db: Store, event: StoredEvent): StoredEvent {
  db.save(
    `INSERT INTO planner_event
       (id, class_id, title, starts, ends, time_zone, is_public, item_id, rule, exceptions, head_id, recurrence_id)
     VALUES (@id, @classId, @title, @starts, @ends, @timeZone, @isPublic, @itemId, @rule, @exceptions, @headId,
       @recurrenceId)
     ON CONFLICT DO UPDATE SET class_id = excluded.class_id, title = excluded.title, starts = excluded.starts,
       ends = excluded.ends, is_public = excluded.is_public, item_id = excluded.item_id, rule = excluded.rule,
       exceptions = excluded.exceptions`,
    { ...event, exceptions: JSON.stringify(event.exceptions) },
  )
  return event
}

/** Whoever sees the event learns the name of its item, and nothing else of it. */
export function toWire(db: Store, event: StoredEvent, unitTitle: string): PlannerEventRecord {
  // An item that can't be found leaves its fields undefined, and the event is still sent.
  const item = event.itemId ? findEntry(db, event.itemId) : undefined
  return withDate(db, {
    id: event.id,
    title: event.title,
    startDate: event.starts,
    endDate: event.ends,
    isAllDay: isDay(event.starts),
    timeZone: event.timeZone,
    isPublic: event.isPublic,
    unitId: event.classId,
    unitType: 'SECTION',
    unitTitle,
    eventId: item?.objectId,
    eventType: item?.objectType.toLowerCase(),
    eventTitle: item?.name,
    eventProtected: item?.protected,
    // Pages take the mere field for a yes.
    hasAssessment: item?.hasAssessment || undefined,
    recurrenceRule: event.rule ?? undefined,
    recurrenceException: event.exceptions,
    recurrenceId: event.recurrenceId ?? undefined,
    recurrenceHeadId: event.headId ?? undefined,
  })
}
