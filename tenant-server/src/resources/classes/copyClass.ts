import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { parseDay, type SectionRecord, yearFrom } from '../../../contract/classes.ts'
import type { Call } from '../../http/resource.ts'
import { copyGrouping, findGroupings } from './groupingRecords.ts'
import { HOLIDAYS } from './isOver.ts'
import type { Asking } from './rights.ts'
import { addClass } from './saveClass.ts'

/**
 * A class with the same settings and a code of its own. A list that the teacher has made comes along. The copy of one that
 * is over, or soon will be, is for the new year.
 */
export function copyClass(call: Asking & Pick<Call, 'newId' | 'now'>, original: SectionRecord, title: string): string {
  const { db, now, user, newId } = call
  return db.together(() => {
    const isEnding = parseDay(original.endDate)! < now + HOLIDAYS
    const fields = { ...original, ...(isEnding && yearFrom(now)), title }
    const id = addClass(db, newId(), user.id, fields, undefined, now)
    if (original.rosterType.id !== ROSTER_TYPES.TEACHER) return id
    db.run(
      'INSERT INTO class_student (class_id, account_id, since) SELECT ?, account_id, ? FROM class_student WHERE class_id = ?',
      id,
      now,
      original.id,
    )
    for (const grouping of findGroupings(db, original.id)) copyGrouping(call, { ...grouping, sectionId: id })
    return id
  })
}
