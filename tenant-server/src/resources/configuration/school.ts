import type { Store } from '../../store/Store.ts'

/** The school that this store belongs to. */
export function findSchool(db: Store): { id: string; name: string } {
  // The first migration has made the row.
  return db.one<{ id: string; name: string }>('SELECT id, name FROM school')!
}

export function renameSchool(db: Store, name: string): void {
  db.run('UPDATE school SET name = ?', name)
}
