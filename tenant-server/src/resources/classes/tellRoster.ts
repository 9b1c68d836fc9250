import type { Bus } from '../../bus/Bus.ts'
import type { Store } from '../../store/Store.ts'
import { tellNews } from '../collaboration/tellNews.ts'

/** Tells the teachers of a class that its list has changed, and the students whom they have put on it or taken off. */
export function tellRoster(
  { db, bus }: { db: Store; bus: Bus },
  classId: string,
  studentIds: readonly string[] = [],
): void {
  const teachers = db.values<string>('SELECT account_id FROM class_teacher WHERE class_id = ?', classId)
  tellNews(bus, [...teachers, ...studentIds], { type: 'roster', id: classId })
}
