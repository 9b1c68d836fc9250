import { DAY, fromWallClock, isDay, toWallClock } from '#assignments/planner/events/wallClock.ts'
import { LONGEST_REPEATED, type SentEvent } from '../../../contract/planner.ts'
import { recordIdFor } from '../../http/recordIdFor.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { requireTaught } from '../classes/rights.ts'
import { type Actor, isFolder } from '../drive/core/Entry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { findEvent, requireEvent, type StoredEvent, writeEvent } from './records.ts'
import { namesDay } from './rules.ts'

const invalid = (field: string) => refusal(400, 'error.invalid.request').at(field)
const hasChanged = () => refusal(409, 'error.event.changed')

/**
 * Stores a new event or a change: of a single event, of a whole series, or of one of its occurrences. What a colleague has
 * deleted while it was being changed is made anew.
 */
export function saveEvent(actor: Actor, asked: SentEvent): StoredEvent {
  const { db } = actor
  return db.together(() => {
    const stored = asked.calendarId ? findEvent(db, asked.calendarId) : undefined
    if (stored) requireEvent(actor, stored.id)
    const sent = stored ? asked : toNewEvent(asked)
    // When the answer was lost, what the first request has made is saved again.
    const made = !stored || sent.isEditOccurrence ? findEvent(db, recordIdFor(actor, sent.draftId)) : undefined
    if (made) return saveWhole(actor, sent, requireEvent(actor, made.id))
    if (!sent.isEditOccurrence && !sent.isDeleteOccurrence) return saveWhole(actor, sent, stored)

    const { occurrenceStart } = sent
    if (!occurrenceStart) throw invalid('occurrenceStart')
    // A colleague has been quicker: a second event would stand for the same occurrence.
    if (!stored?.rule || (stored.exceptions.includes(occurrenceStart) && sent.isEditOccurrence)) throw hasChanged()
    const series = writeEvent(db, { ...stored, exceptions: [...new Set([...stored.exceptions, occurrenceStart])] })
    if (sent.isDeleteOccurrence) return series
    const apart = { rule: null, headId: series.id, recurrenceId: Date.parse(occurrenceStart) }
    const event = { ...readEvent(actor, sent, series), id: recordIdFor(actor, sent.draftId), ...apart }
    noteSave(actor, event.id)
    return writeEvent(db, event)
  })
}

/** Of a series that is gone, only the occurrence that was changed comes back. */
function toNewEvent({ isEditOccurrence, recurrenceRule, ...sent }: SentEvent): SentEvent {
  return { ...sent, lastUpdatedOn: undefined, recurrenceRule: isEditOccurrence ? undefined : recurrenceRule }
}

function saveWhole(actor: Actor, sent: SentEvent, stored?: StoredEvent): StoredEvent {
  const event = readEvent(actor, sent, stored)
  noteSave(actor, event.id, sent.lastUpdatedOn)
  if (stored?.rule) leadOccurrences(actor.db, stored, event)
  if (stored?.rule && event.rule) return writeEvent(actor.db, moveSeries(stored, event, sent))
  // What no longer repeats is no series, and deleting it takes nothing along.
  actor.db.run('UPDATE planner_event SET head_id = NULL, recurrence_id = NULL WHERE head_id = ?', event.id)
  return writeEvent(actor.db, event)
}

/** Those that were changed by themselves go along to another class, and into or out of the students' sight. */
function leadOccurrences(db: Store, series: StoredEvent, { classId, isPublic }: StoredEvent): void {
  const [before, after] = [series.isPublic, isPublic].map(Number)
  const change = (column: string) => `UPDATE planner_event SET ${column} = ? WHERE head_id = ? AND ${column} = ?`
  db.run(change('class_id'), classId, series.id, series.classId)
  db.run(change('is_public'), after!, series.id, before!)
}

function readEvent(actor: Actor, sent: SentEvent, stored?: StoredEvent): StoredEvent {
  const { startDate: starts, endDate, isAllDay } = sent
  const classId = requireTaught(actor, sent.unitId).id
  if (isDay(starts) !== isAllDay) throw invalid('startDate')
  if (!isAllDay && (isDay(endDate) || endDate <= starts)) throw invalid('endDate')
  if (!isAllDay && sent.recurrenceRule && Date.parse(endDate) - Date.parse(starts) > LONGEST_REPEATED * DAY)
    throw invalid('endDate')
  return {
    id: stored?.id ?? recordIdFor(actor, sent.draftId),
    classId,
    title: sent.title,
    starts,
    ends: isAllDay ? starts : endDate,
    timeZone: stored?.timeZone ?? sent.timeZone,
    isPublic: sent.isPublic,
    itemId: readItem(actor, sent.eventId, stored),
    rule: stored?.headId ? null : (sent.recurrenceRule ?? null),
    exceptions: [],
    headId: stored?.headId ?? null,
    recurrenceId: stored?.recurrenceId ?? null,
  }
}

/** A co-teacher may keep an item that only her colleague can read. */
function readItem(actor: Actor, id: string | undefined, stored?: StoredEvent): string | null {
  if (!id || id === stored?.itemId) return id ?? null
  const item = requireRight(actor, id, 'read')
  if (!isFolder(item) && !['LESSON', 'ASSESSMENT'].includes(item.objectType)) throw invalid('eventId')
  return item.objectId
}

/** The times of `changed` are those of one occurrence: the series and its exceptions move as far as that one has. */
function moveSeries(series: StoredEvent, changed: StoredEvent, sent: SentEvent): StoredEvent {
  const { occurrenceStart = series.starts, seriesStart = series.starts } = sent
  const wall = (text: string) => toWallClock(text, series.timeZone)
  const dayOf = (text: string) => Math.floor(wall(text) / DAY)
  // It has moved since, perhaps by this very request: once more would bring it to days that nobody has chosen.
  if (dayOf(seriesStart) !== dayOf(series.starts)) throw hasChanged()
  const write = (time: number) => fromWallClock(time, series.timeZone, isDay(changed.starts))
  const days = dayOf(changed.starts) - dayOf(occurrenceStart)
  const moveBy = (count: number, text: string) => (dayOf(text) + count) * DAY + (wall(changed.starts) % DAY)
  // An occurrence whose weekday is still ticked stays on its day.
  const move = (text: string) => moveBy(days % 7 !== 0 && namesDay(changed.rule!, wall(text)) ? 0 : days, text)
  const starts = move(series.starts)
  return {
    ...changed,
    starts: write(starts),
    ends: write(starts + wall(changed.ends) - wall(changed.starts)),
    exceptions: series.exceptions.map((text) => write(move(text))),
  }
}
