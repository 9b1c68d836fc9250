import { parseDay } from '../../../contract/classes.ts'
import type { Store } from '../../store/Store.ts'

const DAY = 24 * 60 * 60_000
/** The next year's classes are made in the holidays, when the last year's still run by their dates. */
export const HOLIDAYS = 60 * DAY
/** No other break within a school year is as long. */
const LONG_BREAK = 40 * DAY

/**
 * Whether a class has ended. Few teachers keep its dates: one that is still worked with after its last day goes on, and one
 * that ends soon and has rested as long as only a summer lets it is over.
 */
export function isOver(db: Store, classId: string, now: number): boolean {
  const { startDate, endDate, usedAt } = db.one<{ startDate: string; endDate: string; usedAt: number }>(
    `SELECT start_date AS startDate, end_date AS endDate, max(
       (SELECT coalesce(max(since), 0) FROM class_student WHERE class_id = class.id),
       (SELECT coalesce(max(started_at), 0) FROM session_tracker WHERE class_id = class.id),
       (SELECT coalesce(max(delivered_at), 0) FROM delivery WHERE class_id = class.id),
       (SELECT coalesce(max(due_date), 0) FROM assignment_tracker WHERE class_id = class.id),
       (SELECT coalesce(max(posted_at), 0) FROM post_recipient WHERE class_id = class.id),
       (SELECT coalesce(max(awarded_at), 0) FROM badge_award WHERE class_id = class.id),
       (SELECT coalesce(unixepoch(max(starts)) * 1000, 0) FROM planner_event WHERE class_id = class.id)
     ) AS usedAt
     FROM class WHERE id = ?`,
    classId,
  )!
  const end = parseDay(endDate)! + DAY
  const lastUse = Math.max(usedAt, parseDay(startDate)!)
  return lastUse < now - LONG_BREAK ? end < now + HOLIDAYS : lastUse < end && end <= now
}
