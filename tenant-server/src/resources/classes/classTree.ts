/*
 * Builds what the class tree shows: the top-level folders, the entries inside one class, and
 * whether sessions run in it. The fixed folders come first, then one folder for each of the
 * caller's classes, whose running sessions are looked up at the time of the call. The account type
 * decides the shape: STUDENT gets the shorter lists, and any other type is treated as a teacher.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import type { ClassFolder, ClassNode, LiveSessionState, SectionRecord } from '../../../contract/classes.ts'
import { findRunningOfClass, type SessionCall } from '../sessions/records.ts'
import { findOwnClasses, findTeachers } from './records.ts'
import type { Asking } from './rights.ts'

const TEACHER_FOLDERS = ['homepage', 'roster', 'lesson', 'assessment', 'assignment', 'poll', 'notebooks', 'leaderboard']
const STUDENT_FOLDERS = ['assignment', 'notebooks', 'leaderboard']

/** The fixed entries, then the caller's classes. */
export function listFolders(call: SessionCall & Asking): ClassFolder[] {
  const { db, user } = call
  const fixed = user.type === 'STUDENT' ? ['feed'] : ['overview', 'feed']
  return [
    ...fixed.map((type) => ({ id: type, type, name: `class.tree.${type}` })),
    ...findOwnClasses(db, user).map((section) => toFolder(call, section)),
  ]
}

export function toFolder({ db, now, user }: SessionCall & Asking, section: SectionRecord): ClassFolder {
  const { id, title, displayName, classCode, coTeacherClass } = section
  const sessionCodes = findRunningOfClass(db, id, now).map(({ code }) => code)
  const type = user.type === 'STUDENT' ? 'homepage' : 'class'
  return {
    id,
    type,
    name: displayName,
    title,
    classCode,
    coTeacherClass,
    sessionCodes,
    sessionActive: sessionCodes.length > 0,
  }
}

/** Students whom their teacher has listed have no sign-in with which to do an assignment. */
export function toClassNode({ user }: Asking, { id, rosterType }: SectionRecord): ClassNode {
  const isTeacher = user.type !== 'STUDENT'
  return {
    folders: (isTeacher ? TEACHER_FOLDERS : STUDENT_FOLDERS).map((type) => ({
      parentCategory: id,
      type,
      rosterType: type === 'roster' ? rosterType.id : undefined,
    })),
    showAssessments: isTeacher,
    showAssignments: rosterType.id !== ROSTER_TYPES.TEACHER,
    showLessons: isTeacher,
    showPolls: isTeacher,
    showBadges: true,
  }
}

/**
 * The answer has two shapes. A class with one teacher gives a plain boolean. A shared class gives
 * a row for each teacher, also for one without a session, matched by teacher id: with two teachers
 * and only the second in session, the rows say false and true. Callers must handle both.
 */
export function findLiveState({ db, now }: SessionCall, { id, coTeacherClass }: SectionRecord): LiveSessionState {
  const running = findRunningOfClass(db, id, now)
  if (!coTeacherClass) return running.length > 0
  return findTeachers(db, id).map((teacher) => ({
    teacherDisplayName: teacher.displayName,
    classCode: teacher.classCode,
    active: running.some(({ teacherId }) => teacherId === teacher.id),
  }))
}
