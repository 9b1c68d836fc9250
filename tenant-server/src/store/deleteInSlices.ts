import { inSlices } from './inSlices.ts'
import type { Store, Value } from './Store.ts'

/** Deletes what learners have sent, one row after the other, before what holds it goes, such as a poll or a class. */
export function deleteInSlices(
  db: Store,
  table: 'poll_response' | 'attempt',
  where: string,
  ...values: Value[]
): Promise<void> {
  const rows = db.all<{ id: number }>(`SELECT rowid AS id FROM ${table} WHERE ${where}`, ...values)
  return inSlices(db, rows, ({ id }) => db.run(`DELETE FROM ${table} WHERE rowid = ?`, id))
}
