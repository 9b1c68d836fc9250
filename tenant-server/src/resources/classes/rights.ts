import type { Store } from '../../store/Store.ts'

/** Its teacher or one of its co-teachers. */
export function teachesClass(db: Store, userId: string, classId: string | null): boolean {
  return db.one('SELECT 1 FROM class_teacher WHERE account_id = ? AND class_id = ?', userId, classId) !== undefined
}

/** A student who is on its list now. */
export function attendsClass(db: Store, userId: string, classId: string | null): boolean {
  return db.one('SELECT 1 FROM class_student WHERE account_id = ? AND class_id = ?', userId, classId) !== undefined
}
