import { sum } from '#foundation/utils/numbers.ts'
import { findUser } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { adoptActivities, releaseActivities } from '../learningActivities/inLessons.ts'
import { OBJECT_TYPE } from '../learningActivities/records.ts'
import { type CopyOptions, copyInto, type Links, makeLinks, prepare } from './core/copyEntry.ts'
import { countContent } from './core/countContent.ts'
import { findParent } from './core/destination.ts'
import type { Actor, Entry } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { freeName } from './core/freeName.ts'
import { putInto } from './core/moveEntry.ts'
import { removeEntry } from './core/removeEntry.ts'
import { requireRight } from './core/rightsOf.ts'
import { selectEntries, writeEntry } from './core/rows.ts'
import { STUDENT_ROOM } from './core/studentRoom.ts'
import { checkOutside, idsBelow, subtreeOf } from './core/tree.ts'

/** The milliseconds after which a copy lets others pass. */
const SLICE = 10
/** Entries in a drive that copies may still add to. */
const LARGEST_DRIVE = { STAFF: 50_000, STUDENT: STUDENT_ROOM.entries }
/** Of the lessons, notebooks and activities that a student copies at once: five lessons that are full of handwriting. */
const LONGEST_COPIED = 180_000_000

/** Copies what a user has selected into a folder: all of it, or nothing. */
export async function copyEntries(actor: Actor, ids: readonly string[], folderId?: string): Promise<Entry[]> {
  const { db } = actor
  const asked = ids.map((id) => requireRight(actor, id, 'copy'))
  const originals = usedFirst(asked)
  checkRoom(actor, findParent(actor, { folderId })!, originals)
  return copyInTurns(actor, originals, { folderId }, (copies) =>
    db.together(() => {
      const parent = findParent(actor, { folderId })!
      const placed = copies.map((copy, index) => {
        const original = originals[index]!
        checkOutside(db, parent, original)
        writeEntry(db, { ...copy, name: freeName(db, parent, original.name) })
        return adoptActivities(actor, putInto(actor, findEntry(db, copy.id)!, parent))
      })
      return asked.map((original) => placed[originals.indexOf(original)]!)
    }),
  )
}

/** What lessons and assignments use comes before them, so that their copies use its copy. */
export function usedFirst(entries: readonly Entry[]): Entry[] {
  const isUsed = ({ objectType }: Entry) => objectType === OBJECT_TYPE || objectType === 'RUBRIC'
  return entries.toSorted((one, other) => Number(isUsed(other)) - Number(isUsed(one)))
}

/** Lets others have their turn while copies grow without a folder. At the end `place` puts all of them into theirs. */
export async function copyInTurns<Result>(
  actor: Actor,
  originals: readonly Entry[],
  options: CopyOptions,
  place: (copies: Entry[]) => Result | Promise<Result>,
): Promise<Result> {
  const { db } = actor
  const copies: string[] = []
  const { made = new Map<string, string>() } = options
  const links: Links = []
  try {
    for (const original of originals) {
      const id = actor.newId()
      copies.push(id)
      await copyInSlices(actor, original, { ...options, made, links, id })
    }
    await runInSlices(db, makeLinks(links))
    return await place(copies.map((id) => findEntry(db, id)!))
  } catch (error) {
    for (const id of copies) {
      const begun = findEntry(db, id)
      if (begun) removeEntry(actor, begun, { trusted: true })
      // There may be a thousand.
      await letOthersPass()
    }
    // Those for a lesson are made before it, and held by none yet.
    releaseActivities(actor, [...made.values()], () => {})
    throw error
  }
}

/** When the server starts: a crash has left copies that were still growing, and who wanted them asks anew. */
export function removeBrokenCopies(school: Omit<Actor, 'user'>): void {
  const { db } = school
  for (const entry of selectEntries(
    db,
    'entry.parent_id IS NULL AND entry.root_id <> entry.id AND entry.deleted = 0',
  )) {
    const user = findUser(db, entry.ownerId ?? entry.authorId ?? '')
    // What was found by a search and changed since is somebody's work.
    const isUntouched = subtreeOf(db, entry).every(({ updatedAt }) => updatedAt === entry.updatedAt)
    if (user && isUntouched) removeEntry({ ...school, user }, entry, { trusted: true })
  }
}

async function copyInSlices(actor: Actor, source: Entry, options: CopyOptions & { id: string }): Promise<void> {
  const { db } = actor
  // Counting what a large folder holds may have taken long already.
  await letOthersPass()
  const { original, rights, parent } = prepare(actor, source, options)
  const steps = copyInto(actor, original, parent, rights, options)
  db.together(() => {
    steps.next()
    // It stays in the tree of its folder: to move a large copy there at the end would take as long as making it.
    db.run('UPDATE drive_entry SET parent_id = NULL WHERE id = ?', options.id)
  })
  await runInSlices(db, steps)
}

async function runInSlices(db: Store, steps: Generator): Promise<void> {
  let isDone = false
  while (!isDone) {
    await letOthersPass()
    db.together(() => {
      const end = performance.now() + SLICE
      while (!isDone && performance.now() < end) isDone = steps.next().done === true
    })
  }
}

function countBelow(db: Store, entry: Entry): number {
  const sql = `WITH RECURSIVE below (id) AS (
    SELECT ? UNION ALL SELECT coalesce(child.link_to, child.id)
    FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0 LIMIT ?
  ) SELECT count(*) AS count FROM below`
  return db.value<number>(sql, entry.linkTo ?? entry.id, LARGEST_DRIVE.STAFF + 1)!
}

function checkRoom({ db, user }: Actor, parent: Entry, originals: readonly Entry[]): void {
  const sql = 'SELECT count(*) FROM drive_entry WHERE root_id = ? AND deleted = 0'
  const count = db.value<number>(sql, parent.rootId)! + sum(originals.map((entry) => countBelow(db, entry)))
  if (count > LARGEST_DRIVE[user.type]) throw refusal(409, 'error.drive.full')
  if (user.type === 'STUDENT') checkLength(db, parent, originals)
}

/** A few long texts, copied again and again, would make each later step slow for everybody. */
function checkLength(db: Store, parent: Entry, originals: readonly Entry[]): void {
  const bytesOf = (clause: string, value: string) => {
    const sql = `SELECT total(octet_length(properties)) FROM drive_entry WHERE ${clause}`
    return db.value<number>(sql, value)!
  }
  let texts = bytesOf('root_id = ? AND deleted = 0', parent.rootId)
  let lessons = 0
  for (const original of originals) {
    const ids = idsBelow(db, original)
    texts += bytesOf('id IN (SELECT value FROM json_each(?))', JSON.stringify(ids))
    lessons += countContent(db, ids)
    if (texts > STUDENT_ROOM.descriptions || lessons > LONGEST_COPIED) throw refusal(409, 'error.drive.full')
  }
}
