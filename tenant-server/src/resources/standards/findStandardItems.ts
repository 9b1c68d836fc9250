import type { StandardItem } from '#foundation/records/Standard.ts'
import type { Store } from '../../store/Store.ts'

/** Code and wording for stored ids, in their order, whether or not the school still offers them. Unknown ids are left out. */
export function findStandardItems(db: Store, ids: readonly string[] = []): StandardItem[] {
  if (ids.length === 0) return []
  return db.all(
    `SELECT item.id, code, wording AS standardText
     FROM json_each(?) AS asked JOIN standard_item AS item ON item.id = asked.value ORDER BY asked.key`,
    JSON.stringify(ids),
  )
}
