import type { Rubric, RubricCriterion, RubricRating } from '#assignments/rubrics/model/Rubric.ts'
import { maxPoints, rowMaxPoints, rowsOf } from '#assignments/rubrics/model/rubricPoints.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { RatedWork } from '../../../contract/assignments.ts'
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

type ReachedBy = 'assignment.id' | 'rubric_id'

/**
 * The responses in the open deliveries to some classes of one assignment, or of all that have one rubric. What a colleague
 * has rated in other classes, or anybody in one that is over, stays with the rubric as it was.
 */
export const responsesOfTeacher = (column: ReachedBy) => `SELECT response.id FROM assignment
  JOIN assignment_tracker tracker ON tracker.assignment_id = assignment.id AND closed_at IS NULL
  JOIN assignment_response response ON response.tracker_id = tracker.id
  WHERE ${column} = ? AND class_id IN (SELECT value FROM json_each(?))`

/** The homework in which some of these responses are rated, the oldest first. */
export function listRatedWork(reader: Reader, column: ReachedBy, id: string): RatedWork[] {
  const rated = `SELECT tracker_id FROM assignment_grading JOIN assignment_response ON id = response_id
    WHERE grades <> '[]' AND response_id IN (${responsesOfTeacher(column)})`
  const sql = `SELECT tracker.id, tracker.title, class.title AS className, due_date AS dueDate
    FROM assignment_tracker tracker JOIN class ON class.id = class_id WHERE tracker.id IN (${rated}) ORDER BY due_date`
  return reader.db.all(sql, id, listRunningClasses(reader))
}

export const isUsedForGrading = (reader: Reader, rubricId: string): boolean =>
  listRatedWork(reader, 'rubric_id', rubricId).length > 0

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
