import { CLASS_REFUSALS, type SectionRecord } from '../../../contract/classes.ts'
import { HAS_NO_SIGN_IN } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { deleteInSlices } from '../../store/deleteInSlices.ts'
import { deleteAnswers } from '../assessmentEngine/records.ts'
import { deleteHomework, deleteTrackersOfClass } from '../assignments/deleteTracker.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { releaseActivities } from '../learningActivities/inLessons.ts'
import { findPolledActivities } from '../polls/records.ts'
import { findRunningOfClass, type SessionCall } from '../sessions/records.ts'
import { stopSession } from '../sessions/stopSession.ts'
import { removeTeacher } from './teachers.ts'

/** Their rows name an account, and go with it. */
const RESULTS = { student_delivery: 'account_id', assignment_response: 'account_id', badge_award: 'student_id' }
const HAS_NO_RESULTS = Object.entries(RESULTS)
  .map(([table, column]) => `NOT EXISTS (SELECT 1 FROM ${table} WHERE ${column} = account.id)`)
  .join(' AND ')

/** Accounts that nobody can sign in to, and that were made for class lists of which this is the last. */
const ONLY_LISTED_HERE = `
  SELECT id FROM account JOIN listed_student ON listed_student.account_id = id
    JOIN class_student here ON here.account_id = id AND here.class_id = ?
  WHERE ${HAS_NO_SIGN_IN}
    AND NOT EXISTS (SELECT 1 FROM class_student WHERE account_id = account.id AND class_id <> here.class_id)`

/** Before the class itself goes: a year of drawings may be gigabytes. */
export async function deleteWorkOfClass(actor: Actor, id: string): Promise<void> {
  const { db } = actor
  await deleteAnswers(db, db.values<string>('SELECT token FROM delivery WHERE class_id = ?', id))
  await deleteInSlices(db, 'poll_response', 'poll_id IN (SELECT id FROM poll WHERE class_id = ?)', id)
  await deleteHomework(actor, 'class_id', id)
}

/**
 * Deletes a class with all that refers to it; from one with further teachers the caller only leaves. `expected` is which
 * of the two the caller was told.
 */
export function deleteClass(
  call: SessionCall & Actor,
  { id, coTeacherClass }: SectionRecord,
  expected = coTeacherClass,
): void {
  const { db, now, bus, user } = call
  if (expected !== coTeacherClass) throw refusal(409, CLASS_REFUSALS.otherTeachers)
  if (coTeacherClass) {
    removeTeacher(call, id, user.id)
    return
  }
  db.together(() => {
    for (const session of findRunningOfClass(db, id, now)) stopSession(call, session)
    const students = db.values<string>(ONLY_LISTED_HERE, id)
    deleteTrackersOfClass(call, id)
    releaseActivities(call, findPolledActivities(db, 'class_id = ?', id), () =>
      db.run('DELETE FROM class WHERE id = ?', id),
    )
    // A child who has moved here still counts in the reports of the class before.
    for (const id of students) db.run(`DELETE FROM account WHERE id = ? AND ${HAS_NO_RESULTS}`, id)
  })
  bus.review()
}
