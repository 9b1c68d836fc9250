import { denied } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import { holds, rightsOf } from '../drive/core/rightsOf.ts'

/** Whoever finds the item in the drive. What a post or a session only shows to students isn't in theirs. */
export function mayJoinPage(reader: Reader, entry: Entry): boolean {
  return reader.user?.type === 'STAFF' ? rightsOf(reader, entry).read : holds(reader, entry)
}

/** The item of a page, by the id of its entry, of its object or of a link to it. */
export function requirePage(reader: Reader, pageId: string): Entry {
  const entry = findEntry(reader.db, pageId)
  if (!entry || !mayJoinPage(reader, entry)) throw denied()
  return realEntry(reader.db, entry)
}

/** In a shared folder, the one who has put it there. */
export function ownsPage(reader: Reader, entry: Entry): boolean {
  return holds(reader, entry) && (entry.place !== 'shared_category' || entry.authorId === reader.user?.id)
}

export function countPageComments(reader: Reader, entry: Entry): number {
  if (!mayJoinPage(reader, entry)) return 0
  const sql = 'SELECT count(*) FROM item_comment WHERE entry_id = ?'
  return reader.db.value<number>(sql, entry.linkTo ?? entry.id)!
}
