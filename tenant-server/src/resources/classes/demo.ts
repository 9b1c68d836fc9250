import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'

const YEAR = 365 * 24 * 60 * 60 * 1000
const GROUPS = ['Blue table', 'Green table']

/** One class with its students at two tables. */
export function addDemoClass({ db, now, teacherId, studentIds }: DemoSchool): void {
  const classId = generateHouseId()
  db.run(
    `INSERT INTO class (id, title, code, roster_type_id, subject_id, education_level_id, start_date, end_date)
     VALUES (?, 'Maths 5B', 'MATH5', ?, ?, ?, ?, ?)`,
    classId,
    ROSTER_TYPES.STUDENT,
    SUBJECTS.MATHEMATICS.ID,
    EDUCATION_LEVELS.find(({ name }) => name === '5')?.id ?? null,
    formatDay(now),
    formatDay(now + YEAR),
  )
  db.run('INSERT INTO class_teacher (class_id, account_id) VALUES (?, ?)', classId, teacherId)

  const groupingId = generateHouseId()
  db.run("INSERT INTO grouping (id, class_id, name) VALUES (?, ?, 'Tables')", groupingId, classId)
  const groupIds = GROUPS.map((name, position) => {
    const id = generateHouseId()
    db.run(
      'INSERT INTO student_group (id, grouping_id, position, name) VALUES (?, ?, ?, ?)',
      id,
      groupingId,
      position,
      name,
    )
    return id
  })
  for (const [index, studentId] of studentIds.entries()) {
    db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', classId, studentId)
    const groupId = groupIds[index % groupIds.length]!
    db.run('INSERT INTO student_group_member (group_id, account_id) VALUES (?, ?)', groupId, studentId)
  }
}

/** A day as class records write it: "MM/dd/yyyy". */
function formatDay(time: number): string {
  const day = new Date(time)
  const [month, date] = [day.getMonth() + 1, day.getDate()].map((part) => String(part).padStart(2, '0'))
  return `${month}/${date}/${day.getFullYear()}`
}
