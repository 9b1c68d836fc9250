import type { Store } from '../../store/Store.ts'

/** Several classes may have done the same: on paper and as a file, each one's results say whose they are. */
export function nameOfWork(db: Store, title: string, classId: string | null): string {
  const section = db.value<string>('SELECT title FROM class WHERE id = ?', classId)
  return [title, section].filter(Boolean).join(' - ')
}
