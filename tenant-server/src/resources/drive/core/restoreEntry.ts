import { SETUP_REFUSALS } from '../../../../contract/setup.ts'
import { refusal } from '../../../http/refusal.ts'
import { inSlices } from '../../../store/inSlices.ts'
import type { Store, Value } from '../../../store/Store.ts'
import { uninvite } from '../invitations.ts'
import { kinds } from '../kinds.ts'
import { type Actor, type Entry, isContainer, isFolder, liesNowhere } from './Entry.ts'
import { findEntry, realEntry } from './findEntry.ts'
import { leaveLink } from './giveBack.ts'
import { insertLink } from './linkEntry.ts'
import { putInto } from './moveEntry.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { rightsOf } from './rightsOf.ts'
import { rootOf } from './rootOf.ts'
import { holdsBought } from './tree.ts'

/** So long a deletion can be taken back. Files outlive their last use by more. */
const DAY = 24 * 60 * 60_000

type Member = Pick<Entry, 'id' | 'linkTo' | 'name' | 'sortSeq'>

interface Remains {
  updatedAt: number
  members: Member[]
  tables: [name: string, rows: Record<string, Value>[]][]
}

export interface Restored {
  isRestored: boolean
  /** The names of what lay in it and can't be brought back. */
  losses: string[]
  /** Of the parts that the page has named, such as questions, those that are no longer in it. */
  gone?: string[]
}

/** Call it just before an entry's rows are deleted. `members` is what has lain in it. */
export function keepRemains(actor: Actor, entry: Entry, members: readonly Entry[]): void {
  const { db } = actor
  // A course, unit or pack is nothing but its entry and its members.
  const isBare = isContainer(entry) && !isFolder(entry)
  const own = kinds()[entry.objectType]?.rows?.(entry) ?? (isBare ? [] : undefined)
  // What lies in no tree goes with what holds it, also for whoever has left it there.
  if (!own || !entry.place) return void db.run('DELETE FROM deleted_entry WHERE entry_id = ?', entry.id)
  const tables = [...own, ['drive_file', 'entry_id = ?', entry.id] as const]
  noteDeletion(actor, entry, {
    members: members.map(({ id, linkTo, name, sortSeq }) => ({ id, linkTo, name, sortSeq })),
    tables: tables.map(([table, clause, id]) => [table, db.all(`SELECT * FROM ${table} WHERE ${clause}`, id)]),
  })
  // They may still count as unused since an earlier deletion, and would go too early.
  const files = 'SELECT file_id FROM drive_file WHERE entry_id = ?'
  db.run(`UPDATE resource_file SET unused_since = NULL WHERE id IN (${files})`, entry.id)
}

/**
 * Takes a deleted entry out of every tree, where it lives on for those who still need it, as the class that has got it or
 * the readers of a lesson that shows it.
 */
export function leaveToOthers(actor: Actor, entry: Entry): void {
  const { db } = actor
  // No deletion reaches what is turned in, and none is taken back there.
  if (entry.place) noteDeletion(actor, entry, { members: [], tables: [] })
  // To everybody else it is deleted.
  uninvite(db, entry)
  db.run(
    `UPDATE drive_entry SET parent_id = NULL, root_id = id, place = NULL, owner_id = NULL, shelf_id = NULL,
       sharing = 'PRIVATE', open_collaboration = 0 WHERE id = ?`,
    entry.id,
  )
}

function noteDeletion({ db, now, user }: Actor, entry: Entry, taken: Omit<Remains, 'updatedAt'>): void {
  const remains: Remains = { updatedAt: entry.updatedAt, ...taken }
  db.run('INSERT OR REPLACE INTO deleted_entry VALUES (?, ?, ?, ?)', entry.id, user.id, now, JSON.stringify(remains))
}

/**
 * For a page whose change was refused: brings back what its user has deleted in another window. What somebody else has
 * deleted stays so. Nothing happens to what is there. Whoever may edit it also hears which of its parts are gone.
 */
export function restoreEntry(actor: Actor, id: string, parts?: readonly string[]): Restored {
  const { db } = actor
  const entry = findEntry(db, id, { evenDeleted: true })
  const losses: string[] = []
  const restored = entry && db.together(() => bringBack(actor, entry, losses))
  const present = restored ?? entry
  const rights = present && rightsOf(actor, present)
  if (!present || !rights?.read) throw refusal(403, SETUP_REFUSALS.gone)
  return { isRestored: !!restored, losses, gone: rights.edit ? withoutPartsOf(actor, present, parts) : undefined }
}

function withoutPartsOf({ db }: Actor, entry: Entry, ids?: readonly string[]): string[] | undefined {
  if (!ids) return undefined
  const real = realEntry(db, entry)
  const kept = new Set<Value | undefined>()
  for (const [table, clause, objectId] of kinds()[real.objectType]?.rows?.(real) ?? [])
    for (const row of db.all<Record<string, Value>>(`SELECT * FROM ${table} WHERE ${clause}`, objectId))
      kept.add(row.id)
  return ids.filter((id) => !kept.has(id))
}

export function forgetDeleted(db: Store, now: number): Promise<void> {
  return forgetRemains(db, 'deleted_at <= ?', now - DAY)
}

export function forgetRemains(db: Store, where: string, ...values: Value[]): Promise<void> {
  const ids = db.values<string>(`SELECT entry_id FROM deleted_entry WHERE ${where}`, ...values)
  // It may have been brought back, and deleted once more, meanwhile.
  return inSlices(db, ids, (id) => db.run(`DELETE FROM deleted_entry WHERE entry_id = ? AND ${where}`, id, ...values))
}

function bringBack(actor: Actor, entry: Entry, losses: string[]): Entry | undefined {
  const restored = restore(actor, entry, losses)
  if (!restored) return undefined
  const placed = putInto(actor, restored, findPlace(actor, restored))
  if (placed.parentId === entry.parentId) setPosition(actor.db, placed, entry.sortSeq)
  return placed
}

/** Where it lay, if that is still there for it: what was bought must not come to lie among colleagues. */
function findPlace(actor: Actor, entry: Entry): Entry {
  const { db } = actor
  const folder = findEntry(db, entry.parentId ?? '')
  const fits = folder && rightsOf(actor, folder).edit && !(holdsBought(db, entry) && isOpenToColleagues(db, folder))
  return fits ? folder : rootOf(actor)
}

function restore(actor: Actor, before: Entry, losses: string[]): Entry | undefined {
  const { db, now, user } = actor
  const { id, objectType, updatedAt: deletedAt } = before
  const isGone = before.deleted || liesNowhere(before)
  const sql = 'SELECT remains FROM deleted_entry WHERE entry_id = ? AND account_id = ? AND deleted_at > ?'
  const kept = isGone && db.value<string>(sql, id, user.id, now - DAY)
  if (!kept) return undefined
  const { updatedAt, members, tables }: Remains = JSON.parse(kept)
  db.run('DELETE FROM deleted_entry WHERE entry_id = ?', id)
  // Whom it was shared with, it has been taken from.
  uninvite(db, { id })
  db.run('UPDATE drive_entry SET deleted = 0, open_collaboration = 0, updated_at = ? WHERE id = ?', updatedAt, id)
  for (const [table, rows] of tables) for (const row of rows) insertRow(db, table, row)
  const entry = findEntry(db, id)!
  for (const member of members) {
    const taken = takeBack(actor, member, entry, losses)
    if (taken) setPosition(db, taken, member.sortSeq)
    else losses.push(member.name)
  }
  const used = findEntry(db, kinds()[objectType]?.uses?.(actor, entry) ?? '', { evenDeleted: true })
  if (used?.deleted && used.updatedAt === deletedAt) bringBack(actor, used, losses)
  kinds()[objectType]?.didChange?.(actor, entry)
  return entry
}

/** Puts a member where it was, if there is still one. */
function takeBack(actor: Actor, { id, linkTo }: Member, holder: Entry, losses: string[]): Entry | undefined {
  const found = findEntry(actor.db, linkTo ?? id, { evenDeleted: true })
  // The link gave the right to read a colleague's work, who may have closed it since.
  const link = (target?: Entry) =>
    target && rightsOf(actor, target).copy ? insertLink(actor, target, holder, linkTo ? id : undefined) : undefined
  if (linkTo) return link(found?.deleted ? bringBack(actor, found, losses) : found)
  const member = found?.deleted ? restore(actor, found, losses) : found
  // One that is given to a class has outlived the deletion outside every tree, and what is linked elsewhere lives there.
  if (member?.place && !found?.deleted) {
    if (!rightsOf(actor, member).move) return link(member)
    leaveLink(actor, member, findEntry(actor.db, member.parentId!)!)
  }
  return member && putInto(actor, member, holder)
}

function setPosition(db: Store, { id }: Entry, sortSeq: number): void {
  db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', sortSeq, id)
}

function insertRow(db: Store, table: string, row: Record<string, Value>): void {
  const columns = Object.keys(row)
  db.run(`INSERT INTO ${table} (${columns}) VALUES (${columns.map(() => '?')})`, ...Object.values(row))
}
