/*
 * Sorts and cuts a complete reply on the client: empty records go first, then the first sort order
 * is applied, then the page is cut out. Further sort orders are ignored.
 */
import { compareNames } from '#foundation/locale/compareNames.ts'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import type { ListReply, ReadRequest } from './ListSource.ts'

/** The page that was asked for, in the order that was asked for, of a reply that holds everything. */
export function pageLocally(reply: ListReply, { page, pageSize, sort }: ReadRequest['data']): ListReply {
  // The filter also makes a new array, so the sort below leaves the reply's own data in its order.
  const records = (reply.data ?? []).filter((record) => record !== null && record !== undefined)
  const [order] = sort ?? []
  if (order) {
    const sign = order.dir.toUpperCase() === 'DESC' ? -1 : 1
    records.sort((one, other) => sign * compare(fieldOf(one, order.field), fieldOf(other, order.field)))
  }
  return {
    data: pageSize ? records.slice((page - 1) * pageSize, page * pageSize) : records,
    totalElements: reply.totalElements ?? records.length,
  }
}

function fieldOf(record: object, field: string): unknown {
  return record instanceof ObservableRecord ? record.get(field) : Reflect.get(record, field)
}

function compare(one: unknown, other: unknown): number {
  // Missing values count as 0 here; beside a string they count as empty text.
  if (typeof one !== 'string' && typeof other !== 'string') return Number(one ?? 0) - Number(other ?? 0)
  return compareNames(String(one ?? ''), String(other ?? ''))
}
