import { letOthersPass } from '../work/letOthersPass.ts'
import type { Store, Value } from './Store.ts'

/** Milliseconds after which others have their turn. */
const SLICE = 10

/**
 * Deletes rows one after the other, such as the answers of a class before the poll that holds them: a gigabyte of drawings in
 * one go would keep everybody waiting.
 */
export async function deleteInSlices(
  db: Store,
  table: 'poll_response' | 'attempt',
  where: string,
  ...values: Value[]
): Promise<void> {
  const sql = `DELETE FROM ${table} WHERE rowid = (SELECT rowid FROM ${table} WHERE ${where} LIMIT 1)`
  const deleteSome = () => {
    const end = performance.now() + SLICE
    while (db.run(sql, ...values) > 0) if (performance.now() > end) return true
    return false
  }
  while (db.together(deleteSome)) await letOthersPass()
}
