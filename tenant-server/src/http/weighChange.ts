import { countWork } from './DailyAllowance.ts'

/** Bytes that a change counts at least: its rows, their places in the indexes and its answer, which is kept for a day. */
const SMALLEST_CHANGE = 4096

/** Counts a student's change as such: a few words, sent anew all night, would fill the disk too. */
export function weighChange<Result>(changer: Parameters<typeof countWork>[0], work: () => Result): Result {
  const before = changer.db.changes
  const result = work()
  if (changer.db.changes > before) countWork(changer, SMALLEST_CHANGE)
  return result
}
