import type { Bus } from '../../bus/Bus.ts'
import type { Store } from '../../store/Store.ts'
import { tellNews } from '../collaboration/tellNews.ts'
import type { Post } from './records.ts'

/** Tells all whose feeds may show a post that it is new, changed or gone. */
export function tellReaders({ db, bus }: { db: Store; bus: Bus }, { id, authorId, recipients }: Post): void {
  const classIds = JSON.stringify(recipients.map(({ classId }) => classId))
  const members = db.values<string>(
    `SELECT account_id FROM class_teacher WHERE class_id IN (SELECT value FROM json_each(?))
     UNION SELECT account_id FROM class_student WHERE class_id IN (SELECT value FROM json_each(?))`,
    ...[classIds, classIds],
  )
  tellNews(bus, [authorId, ...recipients.map((recipient) => recipient.id), ...members], { type: 'feed', id })
}
