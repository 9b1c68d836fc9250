import { inSlices } from './inSlices.ts'
import type { Store, Value } from './Store.ts'

/**
 * What a row belongs to, and what tells it from the others there. Once its holder has gone, somebody else's new row may get the
 * same number.
 */
const ROWS = {
  poll_response: ['poll_id', 'rowid'],
  attempt: ['student_token', 'rowid'],
  lesson_removed: ['lesson_id', 'revision'],
  lesson_message: ['lesson_id', 'uid'],
} as const

/** Deletes what may be gigabytes, one row after the other, such as what learners have sent before its poll or class goes. */
export function deleteInSlices(db: Store, table: keyof typeof ROWS, where: string, ...values: Value[]): Promise<void> {
  const [holder, key] = ROWS[table]
  const rows = db.all<{ holder: string; key: Value }>(
    `SELECT ${holder} AS holder, ${key} AS key FROM ${table} WHERE ${where}`,
    ...values,
  )
  const sql = `DELETE FROM ${table} WHERE ${holder} = ? AND ${key} = ?`
  return inSlices(db, rows, (row) => db.run(sql, row.holder, row.key))
}
