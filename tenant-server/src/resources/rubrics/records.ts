import type { Rubric, RubricCriterion, RubricRating } from '#assignments/rubrics/model/Rubric.ts'
import { maxPoints, rowMaxPoints, rowsOf } from '#assignments/rubrics/model/rubricPoints.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { Store } from '../../store/Store.ts'
import { isOver } from '../classes/isOver.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { findStandardItems } from '../standards/findStandardItems.ts'

/** Standards are kept by their ids alone. */
export interface StoredRubric {
  id: string
  advanced: boolean
  criteriaList: RubricCriterion[]
}

export function findRubric(db: Store, id: string | null): StoredRubric | undefined {
  const row = db.one<{ id: string; advanced: number; criteria: string }>('SELECT * FROM rubric WHERE id = ?', id)
  return row && { id: row.id, advanced: row.advanced === 1, criteriaList: JSON.parse(row.criteria) }
}

export function writeRubric(db: Store, { id, advanced, criteriaList }: StoredRubric): void {
  db.run('INSERT OR REPLACE INTO rubric VALUES (?, ?, ?)', id, Number(advanced), JSON.stringify(criteriaList))
}

/** A student reads the student's texts, and the teacher's only in the place of an empty one. */
export function rubricToWire(db: Store, rubric: StoredRubric & { name?: string }, isForTeacher: boolean): Rubric {
  const inView = <Cell extends RubricRating>(cell: Cell): Cell => {
    const text = hasContent(cell.studentText ?? '') ? cell.studentText : cell.teacherText
    return isForTeacher ? cell : { ...cell, teacherText: text, studentText: text }
  }
  const criteriaList = rubric.criteriaList.map(({ learningStandardItem: standard, ...criterion }) => ({
    ...inView(criterion),
    ratingList: criterion.ratingList?.map(inView),
    learningStandardItem: standard ? findStandardItems(db, [standard.id])[0] : undefined,
    maxPoints: rowMaxPoints(criterion),
  }))
  return { ...rubric, criteriaList, maxPoints: maxPoints(rubric) }
}

/** The ids of the classes that a teacher has now, as JSON. */
export function listRunningClasses({ db, now, user }: Reader): string {
  const taught = db.values<string>('SELECT class_id FROM class_teacher WHERE account_id = ?', user?.id ?? null)
  return JSON.stringify(taught.flatMap((id) => (isOver(db, id, now) ? [] : id)))
}

/**
 * The responses in the open deliveries to some classes of one assignment, or of all that have one rubric. What a colleague
 * has rated in other classes, or anybody in one that is over, stays with the rubric as it was.
 */
export const responsesOfTeacher = (column: 'assignment.id' | 'rubric_id') => `SELECT response.id FROM assignment
  JOIN assignment_tracker tracker ON tracker.assignment_id = assignment.id AND closed_at IS NULL
  JOIN assignment_response response ON response.tracker_id = tracker.id
  WHERE ${column} = ? AND class_id IN (SELECT value FROM json_each(?))`

export function isUsedForGrading(reader: Reader, rubricId: string): boolean {
  const sql = `SELECT 1 FROM assignment_grading WHERE grades <> '[]' AND response_id IN (${responsesOfTeacher('rubric_id')})`
  return reader.db.one(sql, rubricId, listRunningClasses(reader)) !== undefined
}

/** All that a grading rests on. */
export function scaleOf({ advanced, criteriaList }: StoredRubric): string {
  const graded = rowsOf({ criteriaList })
  const rows = criteriaList.map((row) => [
    row.header || row.id,
    graded.includes(row),
    row.ratingList?.map((cell) => [cell.id, cell.value]),
  ])
  return JSON.stringify([advanced, rows])
}
