/*
 * Reads a session's class from the store in two forms: the names that a guest may choose from, and
 * the full roster with its groupings for presenters. Both join students through the same SQL
 * fragment, whose one placeholder takes the class id. A session without a class passes null, which
 * equals no row's class, so its lists are empty.
 */
import type { SectionInfo, SessionRoster } from '../../../contract/sessions.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import type { Store } from '../../store/Store.ts'
import type { SessionRow } from './records.ts'

const STUDENTS = `FROM account JOIN class_student ON account_id = account.id AND class_id = ?`

/** The classmates whom a guest may be. Whoever could sign in has to. Of two with one name each has the user name too. */
export function findClaimable(db: Store, classId: string | null): SessionRoster['students'] {
  // The namesake's login is worked out before the filter drops anybody. Where it is null, coalesce
  // adds nothing and the bare name remains; otherwise the login follows in brackets.
  return db.all(
    `WITH classmate AS (SELECT account.*, ${NAMESAKE_LOGIN} AS namesake_login ${STUDENTS})
     SELECT id, trim(first_name || ' ' || last_name) || coalesce(' (' || namesake_login || ')', '') AS name
     FROM classmate
     WHERE is_active AND NOT is_external AND password IS NULL AND id NOT IN (SELECT account_id FROM provider_identity)
     ORDER BY name_key(first_name), name_key(last_name)`,
    classId,
  )
}

/** The session's class with its students and groups, for its presenters. */
export function toSectionInfo(db: Store, { classId, className }: SessionRow): SectionInfo {
  const roster = db.all<SectionInfo['roster'][number]>(
    `SELECT id, first_name AS firstname, middle_name AS middlename, last_name AS lastname ${STUDENTS}
     ORDER BY name_key(first_name), name_key(last_name)`,
    classId,
  )
  type Named = { id: string; name: string }
  const studentsOf = (groupId: string) =>
    db.all<{ id: string }>('SELECT account_id AS id FROM student_group_member WHERE group_id = ?', groupId)
  const groupsOf = (groupingId: string) =>
    db
      .all<Named>('SELECT id, name FROM student_group WHERE grouping_id = ? ORDER BY position', groupingId)
      .map((group) => ({ ...group, students: studentsOf(group.id) }))
  const grouping = db
    .all<Named>('SELECT id, name FROM grouping WHERE class_id = ? ORDER BY name_key(name)', classId)
    .map((one) => ({ ...one, groups: groupsOf(one.id) }))
  // Null becomes undefined, so that JSON leaves the field out.
  return { id: classId ?? undefined, title: className ?? undefined, roster, grouping }
}
