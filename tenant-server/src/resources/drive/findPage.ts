import { refusal } from '../../http/refusal.ts'
import { readerLanguage } from '../../store/readerLanguage.ts'
import { Store, type Value } from '../../store/Store.ts'
import { inWorker } from '../../work/inWorker.ts'

/** A list as plain data, so that another thread can find its page too. */
export interface PageSearch {
  /** Listed one after the other. */
  groups: { selection: string; values: Value[] }[]
  id: string
  /** The listed table, when each entry must be looked into: this is then done once for the page and the total. */
  searched?: 'real' | 'member'
  order: string
  orderValues?: Value[]
  pageNumber: number
  pageSize: number
}

interface FoundPage {
  ids: string[]
  total: number
}

/** Milliseconds. Beyond the first others would wait; no search for words takes as long as the second. */
const TIME = { here: 30, inWorker: 5000 }

/** Searches that take longer, as in a school full of long descriptions, are done by another thread. */
export async function findPage(db: Store, search: PageSearch): Promise<FoundPage> {
  // What is kept in memory only this thread can read.
  const found = db.readWithin(db.file ? TIME.here : TIME.inWorker, () => readPage(db, search))
  if (found) return found
  if (!db.file) throw refusal(400, 'error.request.too.large')
  return inWorker('findPageIn', db.file, search, readerLanguage.getStore())
}

/** The worker's part. */
export function findPageIn(file: string, search: PageSearch, language?: string): FoundPage {
  const db = new Store(file, { isReader: true })
  try {
    const found = readerLanguage.run(language, () => db.readWithin(TIME.inWorker, () => readPage(db, search)))
    if (!found) throw refusal(400, 'error.request.too.large')
    return found
  } finally {
    db.close()
  }
}

function readPage(db: Store, search: PageSearch): FoundPage {
  const { groups, id, searched, order, orderValues = [], pageNumber, pageSize } = search
  const ids: string[] = []
  let total = 0
  for (const { selection, values } of groups) {
    const offset = Math.max(0, pageNumber * pageSize - total)
    const limit = pageSize - ids.length
    const select = searched
      ? `WITH found AS MATERIALIZED (SELECT ${searched}.rowid AS found_row ${selection})
         SELECT ${id} AS id, (SELECT count(*) FROM found) AS count
         FROM found CROSS JOIN drive_entry ${searched} ON ${searched}.rowid = found_row`
      : `SELECT ${id} AS id ${selection}`
    const sql = `${select} ORDER BY ${order} LIMIT ? OFFSET ?`
    const rows = db.all<{ id: string; count?: number }>(sql, ...values, ...orderValues, limit, offset)
    ids.push(...rows.map((row) => row.id))
    // A page that reaches the group's end has counted it already.
    const isAll = rows.length < limit && (rows.length > 0 || offset === 0)
    total += isAll
      ? offset + rows.length
      : (rows[0]?.count ?? db.value<number>(`SELECT count(*) ${selection}`, ...values)!)
  }
  return { ids, total }
}
