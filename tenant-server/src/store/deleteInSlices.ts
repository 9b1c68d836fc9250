import { inSlices } from './inSlices.ts'
import type { Store, Value } from './Store.ts'

/** What a row belongs to. Once it has gone, somebody else's new one may get its number. */
const HOLDERS = { poll_response: 'poll_id', attempt: 'student_token' }

/** Deletes what learners have sent, one row after the other, before what holds it goes, such as a poll or a class. */
export function deleteInSlices(
  db: Store,
  table: keyof typeof HOLDERS,
  where: string,
  ...values: Value[]
): Promise<void> {
  const holder = HOLDERS[table]
  const rows = db.all<{ id: number; holder: string }>(
    `SELECT rowid AS id, ${holder} AS holder FROM ${table} WHERE ${where}`,
    ...values,
  )
  const sql = `DELETE FROM ${table} WHERE rowid = ? AND ${holder} = ?`
  return inSlices(db, rows, (row) => db.run(sql, row.id, row.holder))
}
