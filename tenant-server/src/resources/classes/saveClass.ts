/*
 * Creates and changes classes. saveClass lays the sent fields over the stored ones, checks the
 * whole, and then either updates the row or hands over to addClass, which stores the class
 * together with its first teacher. Both write through toValues, whose order the column lists of
 * the two statements have to follow. The caller gets the class as it is read back after the write.
 */
import { z } from 'zod'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { CLASS_REFUSALS, LONGEST_TITLE, parseDay, type SectionRecord } from '../../../contract/classes.ts'
import { line, name } from '../../http/fields.ts'
import { type Read, readFields } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { offeredFeatures } from '../configuration/features.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'
import { findSchoolsOf } from '../schools/records.ts'
import { drawCode, newCode } from '../sessions/newCode.ts'
import { type Asking, denied, requireTaught } from './rights.ts'
import { addTeacher } from './teachers.ts'

const INVITE_CODE_LENGTH = 10

export const title = name(LONGEST_TITLE)
/**
 * Only text that parseDay can read passes, which is why saveClass may use its results without a
 * check for null.
 */
const day = line.refine((text) => parseDay(text) !== null)
/**
 * An empty id is let through and means no choice. Any other has to be in the list.
 */
const oneOf = (list: readonly { id: string }[]) =>
  z.object({ id: line.refine((id) => !id || list.some((entry) => entry.id === id)).optional() }).optional()

export const CLASS_FIELDS = {
  id: line.optional(),
  title,
  subject: oneOf(SUBJECT_LIST),
  educationLevel: oneOf(EDUCATION_LEVELS),
  school: z.object({ id: line.optional() }).optional(),
  rosterType: z.object({ id: line }),
  startDate: day,
  endDate: day,
}

/** Of a known class what was changed suffices. */
export const CLASS_CHANGES = z.object(CLASS_FIELDS).partial().shape

type ClassFields = Omit<Read<typeof CLASS_FIELDS>, 'id'>

/** Changes one of the caller's classes, or without an id makes one. */
export function saveClass(call: Call & Asking, sent: Read<typeof CLASS_CHANGES>): SectionRecord {
  const { db, now, user, newId } = call
  // An empty id counts as none, so it makes a new class.
  const known = sent.id ? requireTaught(call, sent.id) : undefined
  // What was sent wins over what is stored, and the full set of rules judges the result. Sending
  // just a title keeps the known dates, while a new class without dates fails here.
  const { id: _, ...fields } = readFields(CLASS_FIELDS, { ...known, ...sent })
  // A class may end on the day it starts: 09/01/2026 to 09/01/2026 passes, 09/01/2026 to
  // 08/31/2026 is refused.
  if (parseDay(fields.endDate)! < parseDay(fields.startDate)!) throw refusal(400, CLASS_REFUSALS.dates).at('endDate')
  // Asked only when the type changes, so a class with students can still be saved under its
  // present type. A new class is always checked.
  if (fields.rosterType.id !== known?.rosterType.id) checkRosterType(call, fields.rosterType.id, known)
  const schoolId = fields.school?.id
  const isNewSchool = schoolId && schoolId !== known?.school.id
  // A new school has to be one of the caller's own. The one the class has already may stay even if
  // it isn't.
  if (isNewSchool && !findSchoolsOf(db, user.id).some((school) => school.id === schoolId)) throw denied()
  // The undefined lets addClass draw the class code itself.
  if (!known) return requireTaught(call, addClass(db, newId(), user.id, fields, undefined, now))
  db.run(
    `UPDATE class SET title = ?, roster_type_id = ?, subject_id = ?, education_level_id = ?, school_id = ?,
       start_date = ?, end_date = ? WHERE id = ?`,
    ...toValues(fields),
    known.id,
  )
  return requireTaught(call, known.id)
}

/** Stores a class with its first teacher, at their school unless one is named, and gives its id back. It asks no right. */
export function addClass(
  db: Store,
  id: string,
  teacherId: string,
  fields: ClassFields,
  code = newCode(db),
  now = 0,
): string {
  // Without a school of their own a teacher's class is stored with none.
  const school = fields.school?.id ? fields.school : findSchoolsOf(db, teacherId)[0]
  db.together(() => {
    db.run(
      `INSERT INTO class
         (title, roster_type_id, subject_id, education_level_id, school_id, start_date, end_date, id, code, invite_code)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...toValues({ ...fields, school }),
      id,
      code,
      drawCode(INVITE_CODE_LENGTH),
    )
    // Finds no other teacher in the new class, so this one gets no code of their own: the class's
    // code is theirs.
    addTeacher(db, id, teacherId, now)
  })
  return id
}

function checkRosterType({ settings }: Call, typeId: string, known: SectionRecord | undefined): void {
  const isChoice = typeId === ROSTER_TYPES.STUDENT || typeId === ROSTER_TYPES.TEACHER
  const isOffered = isChoice && offeredFeatures(settings).some(({ id }) => id === typeId)
  // The type is settled once a student is in, or if the class isn't editable or comes from an
  // external provider.
  const isFixed = known && (known.studentsCount > 0 || !known.editable || known.externalProvider)
  if (!isOffered || isFixed) throw refusal(409, CLASS_REFUSALS.rosterType).at('rosterType')
}

function toValues({ title, rosterType, subject, educationLevel, school, startDate, endDate }: ClassFields) {
  // Empty ids become null, so that no empty text is stored as a reference.
  return [title, rosterType.id, subject?.id || null, educationLevel?.id || null, school?.id || null, startDate, endDate]
}
