/*
 * Answers the requests about classes, from the tree and its details to saving, copying, deleting,
 * teachers, codes and enrolment. A route states the access it needs, and handlers that act on an
 * existing class mostly get it through one of the require functions, which check the caller's
 * right to it, before they pass it to the helpers that read or change it. Deletion works in two
 * steps, first the bulky work and then the class, so it must look at the class again in between.
 */
import { z } from 'zod'
import type { ClassFolder } from '../../../contract/classes.ts'
import { findUser } from '../../auth/users.ts'
import { id, line, typedCode } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { describeConnection } from '../googleClassroom/classroomApi.ts'
import { findLiveState, listFolders, toClassNode, toFolder } from './classTree.ts'
import { copyClass } from './copyClass.ts'
import { deleteClass, deleteWorkOfClass } from './deleteClass.ts'
import { enrolByCode } from './enrolByCode.ts'
import { findClasses, findOwnClasses, toDetails } from './records.ts'
import { denied, requireEditable, requireHandKept, requireOwn, requireTaught, teachesClass } from './rights.ts'
import { CLASS_CHANGES, saveClass, title } from './saveClass.ts'
import { addTeacher, removeTeacher, renewCode } from './teachers.ts'

/** The classes that a user teaches or attends. */
export const classes = resource({
  'POST /class/getClassTree': {
    access: 'signed-in',
    answer: (call) => ({ folders: listFolders(call), ...describeConnection(call) }),
  },
  'POST /class/getClassNode': {
    access: 'signed-in',
    body: { classId: id },
    answer: (call) => toClassNode(call, requireOwn(call, call.body.classId)),
  },
  'POST /class/getClassDetails': {
    access: 'signed-in',
    body: { classId: id },
    answer: (call) => toDetails(call.db, call.user.id, requireOwn(call, call.body.classId)),
  },
  'POST /class/getSessionActiveByClassId': {
    access: 'signed-in',
    body: { classId: id },
    // Students of the class ask this as well as its teachers, so attending it is enough.
    answer: (call) => findLiveState(call, requireOwn(call, call.body.classId)),
  },
  'POST /student/findMySections': { access: 'signed-in', answer: ({ db, user }) => findOwnClasses(db, user) },
  /** Whoever runs no classes has none to choose from, and still opens sessions without one. */
  'POST /staff/getLoggedInUserSections': {
    access: 'staff',
    body: { rosterTypes: z.array(line).max(1000).optional() },
    // Without the permission the list is empty and the request still succeeds. Missing or empty
    // rosterTypes let every kind through.
    answer: ({ db, user, body: { rosterTypes = [] } }) =>
      (user.permissions.includes('CLASS_MANAGE') ? findClasses(db, user.id) : []).filter(
        ({ rosterType }) => rosterTypes.length === 0 || rosterTypes.includes(rosterType.id),
      ),
  },

  'POST /class/saveClassDetails': {
    access: 'CLASS_MANAGE',
    body: CLASS_CHANGES,
    answer: (call) => toDetails(call.db, call.user.id, saveClass(call, call.body)),
  },
  'POST /class/duplicateClass': {
    access: 'CLASS_MANAGE',
    body: { classId: id, title },
    // The right to the original is checked before anything is copied. copyClass returns only the
    // new id, so the class is then read for the answer.
    answer: (call) => requireTaught(call, copyClass(call, requireHandKept(call, call.body.classId), call.body.title)),
  },
  'POST /class/deleteClass': {
    access: 'CLASS_MANAGE',
    body: { classId: id, coTeacherClass: z.boolean().optional() },
    answer: async (call) => {
      const { classId, coTeacherClass } = call.body
      // A class that is already gone counts as deleted, so a repeated request succeeds. This has
      // to come before the check of rights, which needs a class to look at.
      if (isGone(call.db, 'class', classId)) return undefined
      const section = requireEditable(call, classId)
      // The class goes whole only if it has one teacher and the caller did not expect to leave a
      // shared one. When the two disagree, as with true for a class of one teacher, no work is
      // deleted here and deleteClass refuses with 409.
      const goesWhole = !section.coTeacherClass && !coTeacherClass
      if (goesWhole) await deleteWorkOfClass(call, classId)
      // The class may have gone or changed while its answers were being deleted, so it is looked
      // up again here and not taken for granted.
      return () => {
        if (isGone(call.db, 'class', classId)) return
        // A colleague who has joined since would keep a class without its answers.
        deleteClass(call, goesWhole ? section : requireEditable(call, classId), coTeacherClass)
      }
    },
  },
  /** Makes a colleague a teacher of classes. */
  'POST /staff/addSections': {
    access: 'staff',
    body: { personId: id, sectionList: z.array(z.object({ id })).max(1000) },
    answer: ({ db, now, user, body: { personId, sectionList } }) => {
      // Gives a row or a boolean, of which only the truth counts. USER_MANAGE reaches any class
      // that exists, CLASS_MANAGE only those that the caller teaches.
      const mayAdd = (classId: string) =>
        user.permissions.includes('USER_MANAGE')
          ? db.one('SELECT 1 FROM class WHERE id = ?', classId)
          : user.permissions.includes('CLASS_MANAGE') && teachesClass(db, user.id, classId)
      // The whole list is checked before the first addition, so one class out of reach refuses
      // them all. An unknown person has no type and is refused like a student.
      if (findUser(db, personId)?.type !== 'STAFF' || !sectionList.every(({ id }) => mayAdd(id))) throw denied()
      db.together(() => {
        for (const section of sectionList) addTeacher(db, section.id, personId, now)
      })
    },
  },
  /** Takes a class from one of its teachers. The last one keeps it, as nobody else would find its work. */
  'POST /class/removeTeacher': {
    access: 'USER_MANAGE',
    body: { classId: id, personId: id },
    answer: (call) => {
      const { classId, personId } = call.body
      // Looks for a teacher other than the one to be removed. With two teachers the first removal
      // finds the other and passes; the next finds nobody and is denied.
      const hasOthers = 'SELECT 1 FROM class_teacher WHERE class_id = ? AND account_id <> ?'
      if (!call.db.one(hasOthers, classId, personId)) throw denied()
      removeTeacher(call, classId, personId)
    },
  },

  'POST /class/getClassCode': {
    access: 'staff',
    body: { classId: id },
    answer: (call) => ({ sessionCode: requireTaught(call, call.body.classId).classCode }),
  },
  'POST /class/getNewClassCode': {
    access: 'CLASS_MANAGE',
    body: { classId: id },
    answer: (call) => {
      const section = requireEditable(call, call.body.classId)
      return { sessionCode: renewCode(call, section.id, section.classCode) }
    },
  },
  'POST /class/studentEnroll': {
    access: 'STUDENT_CLASS_JOIN',
    body: { classCode: typedCode },
    answer: (call): ClassFolder => {
      // The same enrolment as in the route below, answered as a folder that the tree can take in,
      // with a mark that says whether it is new.
      const { section, isNew } = enrolByCode(call, call.user.id, call.body.classCode)
      return { ...toFolder(call, section), isNew }
    },
  },
  'POST /student/section/enroll': {
    access: 'STUDENT_CLASS_JOIN',
    body: { classCode: typedCode },
    answer: (call) => enrolByCode(call, call.user.id, call.body.classCode).section,
  },
})
