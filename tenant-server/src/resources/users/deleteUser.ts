import { formatUserFullname } from '#foundation/users/userNames.ts'
import { type Heir, SETUP_REFUSALS } from '../../../contract/setup.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { deleteInSlices } from '../../store/deleteInSlices.ts'
import { inSlices } from '../../store/inSlices.ts'
import type { Store } from '../../store/Store.ts'
import { deleteAnswers } from '../assessmentEngine/records.ts'
import { removeTeacher } from '../classes/teachers.ts'
import { type Actor, type Entry, isContainer } from '../drive/core/Entry.ts'
import { putInto } from '../drive/core/moveEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { forgetRemains } from '../drive/core/restoreEntry.ts'
import { rootOf } from '../drive/core/rootOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { subtreeOf } from '../drive/core/tree.ts'
import { handOver } from '../drive/handOver.ts'
import { leaveFeed } from '../feed/leaveFeed.ts'
import { PRODUCTS, type Product } from '../marketplace/products.ts'
import { withdrawProduct } from '../marketplace/publishProduct.ts'
import type { SessionCall } from '../sessions/records.ts'
import { changeRights, checkMayChange } from './rights.ts'
import { shutOut } from './shutOut.ts'

type Deleting = SessionCall & Actor

/** What a teacher has done with a class is the class's: tables with a `class_id`, and their column for the teacher. */
export const CLASS_RECORDS = { session_tracker: 'teacher_id', poll: 'teacher_id', delivery: 'owner_id' }

/**
 * Closes an account, and then deletes it with its drive and its own work. What classes and colleagues have of it stays, and a
 * class that nobody else teaches goes to whoever deletes the account. The last step is the caller's.
 */
export async function deleteUser(call: Deleting, leaver: User, heirs: readonly Heir[] = []): Promise<() => void> {
  const { db } = call
  checkMayGo(call, leaver)
  // The school may not be able to do without the account: that must be known before anybody is told of an end.
  changeRights(call, () => db.run('UPDATE account SET is_active = 0 WHERE id = ?', leaver.id))
  shutOut(call, leaver.id)
  if (leaver.type === 'STUDENT') await clearWork(call, leaver)
  else await clearAnswers(call, leaver)
  return () => deleteClosed(call, leaver, heirs)
}

/** Answers which classes the leaver teaches, and which of them nobody else does. */
function checkMayGo({ db, user }: Deleting, leaver: User) {
  if (leaver.id === user.id) throw refusal(409, SETUP_REFUSALS.ownAccount)
  checkMayChange(user, leaver.permissions)
  const classes = db.all<{ id: string; colleagues: number }>(
    `SELECT class_id AS id, (
       SELECT count(*) FROM class_teacher JOIN account ON account.id = account_id
       WHERE class_id = own.class_id AND account_id <> own.account_id AND is_active
     ) AS colleagues
     FROM class_teacher own WHERE account_id = ?`,
    leaver.id,
  )
  const orphans = classes.filter(({ colleagues }) => colleagues === 0)
  if (orphans.length > 0 && !user.permissions.includes('CLASS_MANAGE')) throw refusal(409, SETUP_REFUSALS.onlyTeacher)
  return { classes, orphans }
}

/** What a student's script has sent may be gigabytes, for which everybody would wait if it went with the account. */
async function clearWork(call: Deleting, leaver: User): Promise<void> {
  const { db } = call
  await forgetRemains(db, 'account_id = ?', leaver.id)
  const places = 'SELECT token FROM student_delivery WHERE account_id = ?'
  await deleteInSlices(db, 'attempt', `student_token IN (${places})`, leaver.id)
  const works = ownTops(db, leaver).flatMap((top) => subtreeOf(db, top).filter((entry) => !isContainer(entry)))
  await inSlices(db, works, (work) => removeOwn(call, leaver, work))
}

/** What was answered in a teacher's sessions without a class goes with the account. A year of drawings may be gigabytes. */
async function clearAnswers({ db }: Deleting, leaver: User): Promise<void> {
  const own = 'SELECT id FROM poll WHERE teacher_id = ? AND class_id IS NULL'
  await deleteInSlices(db, 'poll_response', `poll_id IN (${own})`, leaver.id)
  const sql = 'SELECT token FROM delivery WHERE owner_id = ? AND class_id IS NULL'
  await deleteAnswers(db, db.values<string>(sql, leaver.id))
}

function deleteClosed(call: Deleting, leaver: User, heirs: readonly Heir[]): void {
  const { db, now, user, bus } = call
  const { classes, orphans } = checkMayGo(call, leaver)
  db.together(() => {
    // A class that changes hands keeps its code. The class's own may be that of a colleague who comes back.
    for (const { id } of orphans) {
      db.run('INSERT INTO class_teacher (class_id, account_id, since) VALUES (?, ?, ?)', id, user.id, now)
      db.run('UPDATE co_teacher_code SET account_id = ? WHERE class_id = ? AND account_id = ?', user.id, id, leaver.id)
    }
    for (const { id } of classes) removeTeacher(call, id, leaver.id)
    handOverClassRecords(call, leaver)
    if (leaver.type === 'STAFF') leaveFeed(db, leaver)
    const offered = db.all<Product>(`${PRODUCTS} WHERE author_id = ? AND status = 'LISTED'`, leaver.id)
    for (const product of offered) withdrawProduct(call, product, 'UNPUBLISHED')
    handOver(db, leaver.id, heirs)
    clearDrive(call, leaver)
    // Colleagues may still be working through the rows that have failed.
    db.run(
      'UPDATE job SET owner_id = ? WHERE owner_id = ? AND id IN (SELECT job_id FROM user_import)',
      user.id,
      leaver.id,
    )
    db.run('DELETE FROM account WHERE id = ?', leaver.id)
  })
  bus.review()
}

/** The heir can open them, but they still name the teacher whose work they were. */
function handOverClassRecords({ db }: Deleting, leaver: User): void {
  const former = formatUserFullname(leaver)
  for (const [table, column] of Object.entries(CLASS_RECORDS)) {
    const heir = firstOf(`class_teacher WHERE class_id = ${table}.class_id`)
    db.run(
      `UPDATE ${table} SET ${column} = (${heir}), former_teacher = coalesce(former_teacher, ?)
       WHERE ${column} = ? AND EXISTS (${heir})`,
      ...[former, leaver.id],
    )
  }
  db.run('UPDATE assignment_tracker SET former_teacher = ? WHERE teacher_id = ?', former, leaver.id)
}

function clearDrive(call: Deleting, leaver: User): void {
  const { db } = call
  const tops = ownTops(db, leaver)
  // Everybody at the school puts them on cards.
  const widgets = 'entry.owner_id = ? AND entry.deleted = 0 AND entry.id IN (SELECT entry_id FROM widget)'
  for (const widget of selectEntries(db, widgets, leaver.id)) putInto(call, widget, rootOf(call))
  for (const top of tops) removeOwn(call, leaver, top)
}

function ownTops(db: Store, leaver: User): Entry[] {
  // What a student does for an assignment lies in no drive. A group's work stays with the group.
  const isOwn = 'entry.owner_id = ? OR entry.id IN (SELECT folder_id FROM assignment_response WHERE account_id = ?)'
  // The plus keeps SQLite from looking through everybody's.
  const where = `(${isOwn}) AND +entry.parent_id IS NULL AND entry.deleted = 0`
  return selectEntries(db, where, leaver.id, leaver.id)
}

function removeOwn(call: Deleting, leaver: User, entry: Entry): void {
  removeEntry({ ...call, user: leaver }, entry, { trusted: true, isForGood: true })
}

/** The query for one of some accounts, an active one if there is any. */
const firstOf = (rows: string) =>
  `SELECT id FROM account WHERE id IN (SELECT account_id FROM ${rows}) ORDER BY is_active DESC LIMIT 1`
