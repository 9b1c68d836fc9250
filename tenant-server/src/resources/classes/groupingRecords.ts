/*
 * Reads and writes the groupings of a class, each with its ordered groups and their students.
 * Saving and copying both go through storeGrouping, which writes the grouping's row before its
 * groups. Membership is tied to the class both ways: students who do not attend it are left out
 * when groups are stored and again when they are read.
 */
import { CLASS_REFUSALS, type Grouping, type StudentRecord } from '../../../contract/classes.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import { refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { type Asking, attendsClass, denied, teachesClass } from './rights.ts'

type GroupingRow = Omit<Grouping, 'studentGroups'>
type Making = Pick<Means, 'db' | 'newId'>

export interface SentGroup {
  id?: string
  name: string
  description?: string
  students: readonly { id: string }[]
}

const GROUPINGS = 'SELECT id, name, description, class_id AS sectionId FROM grouping'

export function findGroupings(db: Store, classId: string): Grouping[] {
  return db
    .all<GroupingRow>(`${GROUPINGS} WHERE class_id = ? ORDER BY name_key(name), id`, classId)
    .map((row) => withGroups(db, row))
}

/** A grouping for a teacher of its class. */
export function requireGrouping({ db, user }: Asking, id: string): Grouping {
  // A grouping that does not exist and one of a class the user does not teach are refused alike,
  // so the answer does not tell which it was.
  const row = db.one<GroupingRow>(`${GROUPINGS} WHERE id = ?`, id)
  if (!row || !teachesClass(db, user.id, row.sectionId)) throw denied()
  return withGroups(db, row)
}

/** Stores a grouping, and its groups unless they are left out. Groups that stay keep their ids. */
export function storeGrouping(call: Making, row: GroupingRow, groups?: readonly SentGroup[]): string {
  const { db } = call
  db.together(() => {
    // On a conflict only name and description change; the class of a stored grouping stays,
    // whatever section the row carries.
    db.save(
      `INSERT INTO grouping (id, class_id, name, description) VALUES (@id, @sectionId, @name, @description)
       ON CONFLICT DO UPDATE SET name = excluded.name, description = excluded.description`,
      row,
    )
    // Leaving the groups out keeps those stored, whereas an empty list deletes them all.
    if (groups) storeGroups(call, row, groups)
  })
  return row.id
}

export function copyGrouping(call: Making, { studentGroups, ...row }: Grouping): string {
  // Without ids, each group gets a new one in storeGroups, and the original's groups stay as they
  // are.
  const groups = studentGroups.map((group) => ({ ...group, id: undefined }))
  return storeGrouping(call, { ...row, id: call.newId() }, groups)
}

function storeGroups({ db, newId }: Making, grouping: GroupingRow, groups: readonly SentGroup[]): void {
  // A student may be in one group of a grouping only, and a group id may be sent once. Both are
  // checked before any group is deleted or written.
  const studentIds = groups.flatMap(({ students }) => students.map(({ id }) => id))
  const keptIds = groups.flatMap(({ id }) => (id ? [id] : []))
  const isSound = (ids: string[]) => new Set(ids).size === ids.length
  if (!isSound(studentIds) || !isSound(keptIds)) throw refusal(409, CLASS_REFUSALS.groups)
  // Read before the deletions, as the loop below also uses it to tell which sent ids belong to
  // this grouping.
  const ownIds = db.values<string>('SELECT id FROM student_group WHERE grouping_id = ?', grouping.id)
  for (const id of ownIds) if (!keptIds.includes(id)) db.run('DELETE FROM student_group WHERE id = ?', id)
  // The place in the sent list becomes the stored position, by which the groups are read back.
  for (const [position, group] of groups.entries()) {
    // A co-teacher may have removed it meanwhile, and another grouping's group is never touched.
    const id = group.id && ownIds.includes(group.id) ? group.id : newId()
    db.run(
      `INSERT INTO student_group (id, grouping_id, position, name, description) VALUES (?, ?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET position = excluded.position, name = excluded.name, description = excluded.description`,
      id,
      grouping.id,
      position,
      group.name,
      group.description ?? '',
    )
    // The members are replaced as a whole, so a student missing from the sent group is out of it.
    db.run('DELETE FROM student_group_member WHERE group_id = ?', id)
    for (const student of group.students) {
      // Whoever leaves the class leaves its groups too, also those that a teacher is just arranging.
      if (!attendsClass(db, student.id, grouping.sectionId)) continue
      db.run('INSERT INTO student_group_member (group_id, account_id) VALUES (?, ?)', id, student.id)
    }
  }
}

function withGroups(db: Store, row: GroupingRow): Grouping {
  // The join with class_student hides a member who is no longer in the class, even if the
  // membership row is still there.
  const studentsOf = (groupId: string) =>
    db.all<StudentRecord>(
      `SELECT id, firstName, lastName, namesakeLogin FROM (
         SELECT id, first_name AS firstName, last_name AS lastName, ${NAMESAKE_LOGIN} AS namesakeLogin
         FROM account JOIN class_student ON account_id = id AND class_id = ?)
       WHERE id IN (SELECT account_id FROM student_group_member WHERE group_id = ?)
       ORDER BY name_key(lastName), name_key(firstName)`,
      row.sectionId,
      groupId,
    )
  const studentGroups = db
    .all<{ id: string; name: string; description: string }>(
      'SELECT id, name, description FROM student_group WHERE grouping_id = ? ORDER BY position',
      row.id,
    )
    .map((group) => ({ ...group, active: true, studentGroupingId: row.id, students: studentsOf(group.id) }))
  return { ...row, studentGroups }
}
