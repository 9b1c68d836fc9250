import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { MemberType } from '../../../contract/feed.ts'
import { REST_ROOT } from '../../../contract/paths.ts'
import { NAMESAKE_LOGIN, tellApart } from '../../auth/namesakes.ts'
import { HAS_NO_SIGN_IN } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import type { Recipient, Written } from './records.ts'
import type { Viewer } from './rights.ts'

/** A person has names, a class or a group has a `displayName`. */
export interface Member {
  id: string
  globalId?: string
  type: MemberType
  firstName?: string
  lastName?: string
  namesakeLogin?: string | null
  displayName?: string
  avatarPath?: string
}

export interface Addressee extends Recipient {
  /** The classes in whose feed they can be written to. */
  classIds: string[]
  /** Of a class or a group: the name that tells it from the others. */
  displayName?: string
  namesakeLogin?: string | null
}

const TAUGHT = '(SELECT class_id FROM class_teacher WHERE account_id = ?)'
const TAUGHT_BY_NAME = `(
  SELECT class.id, title, ${tellApart('title', 'coalesce(own.code, class.code)')} AS displayName
  FROM class_teacher JOIN class ON class.id = class_id LEFT JOIN co_teacher_code own USING (account_id, class_id)
  WHERE account_id = ?)`
const FULL_NAME = "trim(first_name || ' ' || last_name)"

const STUDENTS = `SELECT id, ${FULL_NAME} AS name, class_id AS classId, ${NAMESAKE_LOGIN} AS namesakeLogin
  FROM account JOIN class_student ON account_id = id WHERE class_id IN ${TAUGHT}`
// Whose parent it is, as teachers know the child. A parent with two addresses is there twice.
const SAME_PARENT = 'OVER (PARTITION BY student_id, lower(name))'
const PARENTS = `SELECT parent.id, name, class_id AS classId, ${FULL_NAME} ||
      iif(min(parent.id) ${SAME_PARENT} <> max(parent.id) ${SAME_PARENT}, ', ' || parent.email, '') AS namesakeLogin
  FROM parent JOIN class_student ON account_id = student_id JOIN account ON account.id = student_id
  WHERE class_id IN ${TAUGHT}`

/** Each query gives a row for every class in which the user meets the member. */
const OF_TEACHER: [MemberType, string][] = [
  ['SECTION', `SELECT id, title AS name, id AS classId, displayName FROM ${TAUGHT_BY_NAME}`],
  [
    'GROUP',
    // Each of a class's groupings can have its "Group 1".
    `SELECT student_group.id, student_group.name, class_id AS classId,
       ${tellApart('student_group.name', "taught.displayName || ', ' || grouping.name")} AS displayName
     FROM student_group JOIN grouping ON grouping.id = grouping_id JOIN ${TAUGHT_BY_NAME} taught ON taught.id = class_id`,
  ],
  ['STUDENT', STUDENTS],
  ['PARENT', PARENTS],
]

/** Whose account is closed would never read a letter. */
const OF_STUDENT: [MemberType, string][] = [
  [
    'STAFF',
    // Students know which classes a teacher has, but no teacher's user name.
    `SELECT account.id, ${FULL_NAME} AS name, class_id AS classId,
       iif(${NAMESAKE_LOGIN} IS NULL, NULL, group_concat(title, ', ') OVER (
         PARTITION BY account.id ORDER BY name_key(title) ROWS BETWEEN UNBOUNDED PRECEDING AND UNBOUNDED FOLLOWING
       )) AS namesakeLogin
     FROM account JOIN class_teacher ON account_id = account.id JOIN class ON class.id = class_id
     WHERE is_active AND class_id IN (SELECT class_id FROM class_student WHERE account_id = ?)`,
  ],
]

/** Everybody whom the user may write to, by kind and name. */
export function listAddressees({ db, user, isTeacher }: Viewer): Addressee[] {
  const found = new Map<string, Addressee>()
  for (const [type, sql] of isTeacher ? OF_TEACHER : OF_STUDENT) {
    const rows = db.all<Pick<Addressee, 'id' | 'name' | 'displayName' | 'namesakeLogin'> & { classId: string }>(
      `SELECT * FROM (${sql}) ORDER BY name_key(name)`,
      user.id,
    )
    for (const { classId, ...member } of rows) {
      const classIds = [...(found.get(member.id)?.classIds ?? []), classId]
      const isOfClass = type === 'SECTION' || type === 'GROUP'
      found.set(member.id, { ...member, type, classIds, classId: isOfClass ? classId : null })
    }
  }
  return [...found.values()]
}

/** The students whom a post to this class, group or student can't reach, as they never sign in. */
export function countWithoutSignIn(db: Store, { id, type }: Recipient): number {
  const meant: Partial<Record<MemberType, string>> = {
    SECTION: 'id IN (SELECT account_id FROM class_student WHERE class_id = ?)',
    GROUP: 'id IN (SELECT account_id FROM student_group_member WHERE group_id = ?)',
    STUDENT: 'id = ?',
  }
  if (!meant[type]) return 0
  return db.value<number>(`SELECT count(*) FROM account WHERE ${meant[type]} AND ${HAS_NO_SIGN_IN}`, id)!
}

/** The teachers, students and parents of a class, each with the time since when. */
export function findPeople(db: Store, classId: string): Map<string, number> {
  const rows = db.all<{ id: string; since: number }>(
    `SELECT account_id AS id, since FROM class_teacher WHERE class_id = ?
     UNION SELECT account_id, since FROM class_student WHERE class_id = ?
     UNION SELECT id, since FROM parent JOIN class_student ON account_id = student_id WHERE class_id = ?`,
    ...[classId, classId, classId],
  )
  return new Map(rows.map(({ id, since }) => [id, since]))
}

/** Whether the viewer has a class with this person or parent now. */
export function sharesClass({ db, classIds }: Viewer, personId: string): boolean {
  const rows = db.values<string>(
    `SELECT class_id FROM class_teacher WHERE account_id = ?
     UNION SELECT class_id FROM class_student WHERE account_id = ?
     UNION SELECT class_id FROM class_student JOIN parent ON student_id = account_id WHERE parent.id = ?`,
    ...[personId, personId, personId],
  )
  return rows.some((id) => classIds.has(id))
}

/** Under the name that it has now, or the last that it had. */
export function toMember(db: Store, { id, type, name }: Recipient): Member {
  if (type === 'SECTION' || type === 'GROUP') {
    const sql = `SELECT ${type === 'SECTION' ? 'title AS name FROM class' : 'name FROM student_group'} WHERE id = ?`
    return { id, type, displayName: db.value<string>(sql, id) ?? name }
  }
  const [firstName, ...rest] = name.split(' ')
  return findPerson(db, id) ?? { id, globalId: id, type, firstName, lastName: rest.join(' ') }
}

/** The same, told from others of that name. */
export function memberFor({ db, namesakeLogins }: Viewer, recipient: Recipient): Member {
  return { ...toMember(db, recipient), namesakeLogin: namesakeLogins().get(recipient.id) }
}

/** Only a teacher's words outlive the account. */
export function authorOf(viewer: Viewer, { authorId, formerAuthor }: Written): Member {
  return memberFor(viewer, { id: authorId, type: 'STAFF', classId: null, name: formerAuthor })
}

/** What tells a teacher's colleagues, students and their parents apart, where they share a name. */
export function findNamesakeLogins(db: Store, teacherId: string): ReadonlyMap<string, string> {
  const colleagues = `SELECT id, ${NAMESAKE_LOGIN} AS namesakeLogin FROM account WHERE type = 'STAFF'`
  const rows = db.all<{ id: string; namesakeLogin: string }>(
    `SELECT id, namesakeLogin FROM (${colleagues}) WHERE namesakeLogin IS NOT NULL
     UNION SELECT id, namesakeLogin FROM (${STUDENTS}) WHERE namesakeLogin IS NOT NULL
     UNION SELECT id, namesakeLogin FROM (${PARENTS}) WHERE namesakeLogin IS NOT NULL`,
    ...[teacherId, teacherId],
  )
  return new Map(rows.map(({ id, namesakeLogin }) => [id, namesakeLogin]))
}

/** A stock picture is stored as its short address; an uploaded one is large, and stays unread here. */
export function findPerson(db: Store, id: string): Member | undefined {
  const row = db.one<Member & { pictureSize: number | null; stockPicture: string | null }>(
    `SELECT id, id AS globalId, type, first_name AS firstName, last_name AS lastName, octet_length(avatar) AS pictureSize,
       iif(octet_length(avatar) < 200 AND avatar NOT LIKE 'data:%', avatar, NULL) AS stockPicture
     FROM account WHERE id = ?`,
    id,
  )
  if (!row) return undefined
  const { pictureSize, stockPicture, ...person } = row
  // The size makes a new picture a new address.
  const ownPicture = pictureSize ? `${REST_ROOT}/feed/avatar/${id}?size=${pictureSize}` : ''
  return { ...person, avatarPath: stockPicture ?? ownPicture }
}

export function nameOf(member: Member | undefined): string {
  return member?.displayName ?? formatUserFullname(member)
}
