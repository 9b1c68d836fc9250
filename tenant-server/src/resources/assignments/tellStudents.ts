import type { Bus } from '../../bus/Bus.ts'
import type { Store } from '../../store/Store.ts'
import { tellNews } from '../collaboration/tellNews.ts'
import type { Tracker } from './records.ts'

/** Tells the open pages of everybody who works on an assignment that it has ended for some, or goes on. */
export function tellStudents({ db, bus }: { db: Store; bus: Bus }, { id }: Pick<Tracker, 'id'>): void {
  const sql = 'SELECT account_id FROM assignment_response WHERE tracker_id = ? AND account_id IS NOT NULL'
  tellNews(bus, db.values<string>(sql, id), { type: 'work', id })
}

/** Tells the open pages of an assignment's students that they may see other marks: all of them, or only those with this response. */
export function tellMarks({ db, bus }: { db: Store; bus: Bus }, id: string, responseId = ''): void {
  const sql = `SELECT account_id FROM assignment_response
    WHERE tracker_id = ? AND account_id IS NOT NULL AND ? IN ('', id, group_response_id)`
  tellNews(bus, db.values<string>(sql, id, responseId), { type: 'marks', id })
}
