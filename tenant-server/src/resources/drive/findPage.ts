import { refusal } from '../../http/refusal.ts'
import { readerLanguage } from '../../store/readerLanguage.ts'
import { Store, type Value } from '../../store/Store.ts'
import { inWorker } from '../../work/inWorker.ts'

/** A list as plain data, so that another thread can find its page too. */
export interface PageSearch {
  /** Listed one after the other. */
  groups: { selection: string; values: Value[] }[]
  id: string
  /** Each entry must be looked into, so all are found in one go: the total would take as long again. */
  isSearch?: boolean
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
  const { groups, id, isSearch, order, orderValues = [], pageNumber, pageSize } = search
  const ids: string[] = []
  let total = 0
  for (const { selection, values } of groups) {
    const offset = Math.max(0, pageNumber * pageSize - total)
    const room = pageSize - ids.length
    const sql = `SELECT ${id} ${selection} ORDER BY ${order} LIMIT ? OFFSET ?`
    const found = db.values<string>(sql, ...values, ...orderValues, isSearch ? -1 : room, offset)
    ids.push(...found.slice(0, room))
    // A page that reaches the group's end has counted it already.
    const isAll = (isSearch || found.length < room) && (found.length > 0 || offset === 0)
    total += isAll ? offset + found.length : db.value<number>(`SELECT count(*) ${selection}`, ...values)!
  }
  return { ids, total }
}
