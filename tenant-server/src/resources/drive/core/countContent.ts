import type { Store } from '../../../store/Store.ts'
import { countActivityBytes } from '../../learningActivities/records.ts'
import { countBytes } from '../../lessons/records.ts'
import { countNoteBytes } from '../../notebooks/records.ts'

/** Bytes of the lessons, notebooks and activities among these entries. */
export function countContent(db: Store, entryIds: readonly string[]): number {
  const ids = JSON.stringify(entryIds)
  return countBytes(db, ids) + countNoteBytes(db, ids) + countActivityBytes(db, ids)
}
