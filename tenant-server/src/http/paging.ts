import { z } from 'zod'
import type { Store, Value } from '../store/Store.ts'
import { compareNames } from './compareNames.ts'
import { type Answer, page } from './envelope.ts'
import type { Read } from './readFields.ts'
import { refusal } from './refusal.ts'

/** Clients that want everything ask for a page of 9999. */
const LARGEST_PAGE = 10_000

/** The fields by which a client asks for one page of a list. Spread them into a row's body or query. */
export const pageQuery = {
  pageNumber: z.number().int().min(0).max(1_000_000).default(0),
  pageSize: z
    .number()
    .int()
    .min(1)
    .transform((size) => Math.min(size, LARGEST_PAGE))
    .default(20),
  sortField: z.string().max(100).optional(),
  sortDirection: z
    .string()
    .toUpperCase()
    .pipe(z.enum(['ASC', 'DESC', '']))
    .optional(),
}

export type PageQuery = Read<typeof pageQuery>

interface Listing<Row> {
  /** Which way the list runs unless the client says: upwards by default. */
  direction?: 'ASC' | 'DESC'
  toWire?: (row: Row) => unknown
}

export interface Selection<Row> extends Listing<Row> {
  /** The whole list, without `ORDER BY` and `LIMIT`. */
  sql: string
  values?: Value[]
  /** The SQL expression for each `sortField` that may be asked. The first one holds when none is. */
  sorts: Record<string, string>
  /** Decides between rows that sort alike, so that none is on two pages: the first column by default. */
  thenBy?: string
}

/** Answers the page that is asked of what a query selects. Nothing that the client wrote reaches the SQL. */
export function selectPage<Row>(db: Store, asked: PageQuery, selection: Selection<Row>): Answer {
  const { sql, values = [], sorts, thenBy = '1', direction = 'ASC', toWire } = selection
  const order = `${chooseSort(sorts, asked)} ${asked.sortDirection || direction}, ${thenBy}`
  const { pageNumber, pageSize } = asked
  const rows = db.all<Row>(`${sql} ORDER BY ${order} LIMIT ? OFFSET ?`, ...values, pageSize, pageNumber * pageSize)
  const total = db.value<number>(`SELECT count(*) FROM (${sql})`, ...values)!
  return page(toWire ? rows.map((row) => toWire(row)) : rows, asked, total)
}

export interface Slicing<Row> extends Listing<Row> {
  /** What each `sortField` that may be asked compares; the first one holds when none is. Without any the order stays. */
  sorts?: Record<string, (row: Row) => string | number>
}

/** Answers the page that is asked of a list that is at hand. */
export function slicePage<Row>(rows: readonly Row[], asked: PageQuery, slicing: Slicing<Row> = {}): Answer {
  const { sorts, direction = 'ASC', toWire } = slicing
  const sorted = [...rows]
  if (sorts) {
    const keyOf = chooseSort(sorts, asked)
    const sign = (asked.sortDirection || direction) === 'ASC' ? 1 : -1
    sorted.sort((a, b) => sign * compare(keyOf(a), keyOf(b)))
  }
  const start = asked.pageNumber * asked.pageSize
  const shown = sorted.slice(start, start + asked.pageSize)
  return page(toWire ? shown.map((row) => toWire(row)) : shown, asked, rows.length)
}

function chooseSort<Sort>(sorts: Record<string, Sort>, { sortField }: PageQuery): Sort {
  const chosen = Object.entries(sorts).find(([name]) => !sortField || name === sortField)
  if (!chosen) throw refusal(400, 'error.invalid.request').at('sortField')
  return chosen[1]
}

function compare(a: string | number, b: string | number): number {
  return typeof a === 'number' && typeof b === 'number' ? a - b : compareNames(String(a), String(b))
}
