import { listActivitiesBeside } from '../learningActivities/inLessons.ts'
import type { Entry, Reader } from './core/Entry.ts'
import { toRow } from './listEntries.ts'

/** A new entry as an open list takes it up, with what has come to lie beside it in the same go. */
export function toArrival(reader: Reader, entry: Entry) {
  return { ...toRow(reader, entry), beside: listActivitiesBeside(reader.db, entry).map((one) => toRow(reader, one)) }
}
