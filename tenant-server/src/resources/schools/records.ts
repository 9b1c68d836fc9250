/*
 * Reads and writes the listed schools and the choice of schools for each account. The choice lives
 * in account_school as pairs of ids, and the readers share one SELECT, which shapes rows into
 * records.
 */
import type { SchoolRecord } from '../../../contract/schools.ts'
import type { Store } from '../../store/Store.ts'

const SELECT = 'SELECT id, name, city, postal_code AS postalCode FROM listed_school'

export function listSchools(db: Store): SchoolRecord[] {
  return db.all(`${SELECT} ORDER BY name_key(name)`)
}

/** The schools at which somebody teaches: those chosen, or without any the one that the store belongs to. */
export function findSchoolsOf(db: Store, userId: string): SchoolRecord[] {
  const chosen = findChosenSchools(db, userId)
  return chosen.length > 0 ? chosen : db.all(`${SELECT} WHERE id IN (SELECT id FROM school)`)
}

export function findChosenSchools(db: Store, userId: string): SchoolRecord[] {
  return db.all(
    `${SELECT} WHERE id IN (SELECT school_id FROM account_school WHERE account_id = ?) ORDER BY name_key(name)`,
    userId,
  )
}

/**
 * The values go in by position, so their order must match the columns of the table.
 */
export function addSchool(db: Store, { id, name, city, postalCode }: SchoolRecord): void {
  db.run('INSERT INTO listed_school VALUES (?, ?, ?, ?)', id, name, city, postalCode)
}

/**
 * Replaces the whole choice. Repeated ids are stored once, and an empty list leaves none, after
 * which findSchoolsOf falls back to the store's own school.
 */
export function setSchoolsOf(db: Store, userId: string, schoolIds: readonly string[]): void {
  db.run('DELETE FROM account_school WHERE account_id = ?', userId)
  for (const id of new Set(schoolIds)) db.run('INSERT INTO account_school VALUES (?, ?)', userId, id)
}
