import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { Dimension, Named } from '../../../contract/reports.ts'
import { COLLEAGUES } from '../../auth/namesakes.ts'
import { type Delivery, findDelivery } from '../assessmentEngine/records.ts'
import { type Asking, denied, teachesClass } from '../classes/rights.ts'
import { findSchoolsOf, listSchools } from '../schools/records.ts'
import { coursesOf, listTaughtClasses, type ReportedClass, selectClasses } from './classes.ts'

/** What is read: how students did, or how much was used. */
export type Matter = 'scores' | 'usage'

const OPENING_ALL: Record<Matter, PermissionCode[]> = {
  scores: ['REPORT_FILTER_TEACHER'],
  usage: ['REPORT_FILTER_TEACHERS', 'REPORT_FILTER_SCHOOL'],
}

/** Everybody else gets their own classes and their own ad hoc sessions. */
export function readsAll({ user }: Asking, matter: Matter): boolean {
  return OPENING_ALL[matter].some((code) => user.permissions.includes(code))
}

export function listOpenClasses(asking: Asking, matter: Matter): ReportedClass[] {
  return readsAll(asking, matter) ? selectClasses(asking.db, 'true') : listTaughtClasses(asking.db, asking.user.id)
}

export function requireClass(asking: Asking, classId: string): ReportedClass {
  const [found] = selectClasses(asking.db, 'id = ?', classId)
  if (!found || !(readsAll(asking, 'scores') || teachesClass(asking.db, asking.user.id, classId))) throw denied()
  return found
}

/** Those of its classes that the caller may read. */
export function requireCourse(asking: Asking, courseId: string): ReportedClass[] {
  const classes = listOpenClasses(asking, 'scores').filter(({ course }) => course?.id === courseId)
  if (classes.length === 0) throw denied()
  return classes
}

export function requireDelivery(asking: Asking, token: string): Delivery {
  const delivery = findDelivery(asking.db, token)
  if (!delivery || delivery.kind === 'PREVIEW') throw denied()
  if (delivery.classId) requireClass(asking, delivery.classId)
  else if (delivery.ownerId !== asking.user.id) throw denied()
  return delivery
}

/**
 * The schools, teachers, courses or classes of these ids, in their order. A saved report may name some that are gone by
 * now, or no longer the caller's: these are left out. Only who may read none of them is refused.
 */
export function requireNamed(asking: Asking, matter: Matter, dimension: Dimension, ids: readonly string[]): Named[] {
  const open = new Map(listOpen(asking, matter, dimension).map(({ id, name }) => [id, { id, name }]))
  const named = ids.flatMap((id) => open.get(id) ?? [])
  if (ids.length > 0 && named.length === 0) throw denied()
  return named
}

export function listStaff({ db }: Asking): Named[] {
  return db.all(`WITH ${COLLEAGUES} SELECT id, name FROM colleague`)
}

function listOpen(asking: Asking, matter: Matter, dimension: Dimension): Named[] {
  const { db, user } = asking
  const isAll = readsAll(asking, matter)
  const lists: Record<Dimension, () => Named[]> = {
    SCHOOL: () => (isAll ? listSchools(db) : findSchoolsOf(db, user.id)),
    TEACHER: () => listStaff(asking).filter(({ id }) => isAll || id === user.id),
    COURSE: () => coursesOf(listOpenClasses(asking, matter)),
    CLASS: () => listOpenClasses(asking, matter),
  }
  return lists[dimension]()
}
