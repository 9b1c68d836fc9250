import { listActivitiesBeside } from '../learningActivities/inLessons.ts'
import { CoverRoom } from './core/CoverRoom.ts'
import type { Entry, Reader } from './core/Entry.ts'
import { toRow } from './listEntries.ts'

/** A new entry as an open list takes it up, with what has come to lie beside it in the same go. */
export function toArrival(reader: Reader, entry: Entry, covers = new CoverRoom()) {
  const beside = listActivitiesBeside(reader.db, entry).map((one) => toRow(reader, one))
  return { ...toRow(reader, entry, { covers }), beside }
}
