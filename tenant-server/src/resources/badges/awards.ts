/*
 * Gives badges to students of a class, takes awards back, and lists them for the ranking.
 * awardBadges settles rights, members and badges before it writes a row, so a refusal leaves
 * nothing behind. Each row holds its own copy of the badge's name, points and file, which is why a
 * later edit or deletion of the badge doesn't change what was earned. listAwards hands the rows
 * out newest first, an order that the summaries build on, and toTracker turns them into what pages
 * receive.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import type { BadgeTracker } from '../../../contract/badges.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { findGroupings } from '../classes/groupingRecords.ts'
import { type Asking, attendsClass, denied, requireTaught, teachesClass } from '../classes/rights.ts'
import type { Actor } from '../drive/core/Entry.ts'
import type { FileReader } from '../files/grounds.ts'
import { readBadge, requireBadge } from './records.ts'

export interface Award {
  id: string
  studentId: string
  badgeId: string
  name: string
  points: number
  fileId: string
  awardedAt: number
  notes: string
}

type Named = readonly { id: string }[]

export interface AwardRequest {
  section: string
  badges: Named
  persons: Named
  personGroups: Named
  notes: string
}

/** Gives each badge once to each of the students and the groups' members, or to nobody. */
export function awardBadges(actor: Actor, request: AwardRequest): Award[] {
  const { db, user, now } = actor
  const classId = requireTaught(actor, request.section).id
  const groups = findGroupings(db, classId).flatMap(({ studentGroups }) => studentGroups)
  // Groups are looked up only among those of this class, so a group of another class is refused,
  // even if its students attend this one too.
  const members = request.personGroups.flatMap(({ id }) => {
    const group = groups.find((one) => one.id === id)
    if (!group) throw denied()
    return group.students
  })
  // Doubles fall away here: a student who is named twice and again through a group still gets one
  // award of each badge. The attendance check below covers group members as well.
  const studentIds = idsOf([...request.persons, ...members])
  if (!studentIds.every((id) => attendsClass(db, id, classId))) throw denied()
  // An empty group passes the checks above, so this is where a request that reaches nobody ends.
  if (studentIds.length === 0) throw refusal(400, 'error.invalid.request').at('persons')

  const awards = idsOf(request.badges).flatMap((id) => {
    const { objectId: badgeId, name } = requireBadge(actor, id, 'read')
    const { points, fileId } = readBadge(db, badgeId)
    const given = { badgeId, name, points, fileId, awardedAt: now, notes: request.notes }
    return studentIds.map((studentId) => ({ ...given, id: actor.newId(), studentId }))
  })
  db.together(() => {
    for (const award of awards) {
      db.save(
        `INSERT INTO badge_award (id, class_id, student_id, teacher_id, awarded_at, notes, badge_id, name, points, file_id)
         VALUES (@id, @classId, @studentId, @teacherId, @awardedAt, @notes, @badgeId, @name, @points, @fileId)`,
        { ...award, classId, teacherId: user.id },
      )
    }
  })
  return awards
}

/** One that is gone already counts as removed, so that an undo whose answer was lost can be repeated. */
export function removeAward({ db, user }: Asking, id: string): void {
  const classId = db.value<string>('SELECT class_id FROM badge_award WHERE id = ?', id)
  // Without a class there is no such award: the check is skipped, and the delete below finds
  // nothing to remove.
  if (classId && !teachesClass(db, user.id, classId)) throw denied()
  db.run('DELETE FROM badge_award WHERE id = ?', id)
}

export interface Period {
  startDate?: number
  endDate?: number
}

/** The awards of those who are in the class now, the newest first. An end includes its whole second. */
export function listAwards(db: Store, classId: string, { startDate, endDate }: Period = {}): Award[] {
  // The end is raised to the next whole second and compared with <: 1500 becomes 2000, so 1999 is
  // in and 2000 is out. Awards of one request share a time, and rowid then puts the later row
  // first.
  return db.all<Award>(
    `SELECT id, student_id AS studentId, badge_id AS badgeId, name, points, file_id AS fileId,
       awarded_at AS awardedAt, notes
     FROM badge_award
     WHERE class_id = ? AND awarded_at >= ? AND awarded_at < ?
       AND student_id IN (SELECT account_id FROM class_student WHERE class_student.class_id = badge_award.class_id)
     ORDER BY awarded_at DESC, rowid DESC`,
    classId,
    startDate ?? 0,
    endDate === undefined ? Number.MAX_SAFE_INTEGER : (Math.floor(endDate / 1000) + 1) * 1000,
  )
}

export function toTracker({ id, name, points, fileId, awardedAt, notes }: Award): BadgeTracker {
  return { id, badgeName: name, points, badgeImageData: downloadPath(fileId), awardTime: awardedAt, notes }
}

/** The picture of an award opens to its student and to the teachers of its class. */
export function mayOpenAwardPicture({ db, user }: FileReader, fileId: string): boolean {
  // Asks by file and not by badge, since an award keeps the file it was given with, even when the
  // badge has a newer one.
  const sql = `SELECT 1 FROM badge_award WHERE file_id = ?
    AND (student_id = ? OR class_id IN (SELECT class_id FROM class_teacher WHERE account_id = ?))`
  return user !== null && db.one(sql, fileId, user.id, user.id) !== undefined
}

const idsOf = (records: Named) => [...new Set(records.map(({ id }) => id))]
