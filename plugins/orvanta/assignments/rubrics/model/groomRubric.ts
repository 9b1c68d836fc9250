/*
 * Turns a rubric between its stored form, a list of criteria in which the one marked as header
 * carries the levels, and the grid that is edited and drawn. groomRubric sorts and splits that
 * list; toStoredRubric joins the parts again and numbers them by place. Other fields pass through
 * both ways, so a groomed grid still holds its old criteriaList, from which the header's id is
 * taken on the way back.
 */
import type { GroomedRubric, Rubric, RubricCriterion, RubricRow } from './Rubric.ts'

/** The grid of a stored rubric. One that is a grid already stays as it is. */
export function groomRubric(rubric: Rubric | GroomedRubric): GroomedRubric {
  if ('table' in rubric) return rubric
  const criteria = inOrder(rubric.criteriaList)
  const levels = inOrder(criteria.find(({ header }) => header)?.ratingList)
  return {
    ...rubric,
    header: levels.map(({ id, teacherText = '', value = 0 }) => ({ id, rating: teacherText, points: value })),
    table: criteria.filter(({ header }) => !header).map(toRow),
  }
}

/** The way back: a grid as it is stored. */
export function toStoredRubric(groomed: GroomedRubric): Rubric & { criteriaList: RubricCriterion[] } {
  const { header, table, ...rubric } = withColumnPoints(groomed)
  const head = {
    id: rubric.criteriaList?.find((criterion) => criterion.header)?.id,
    header: true,
    ratingList: header.map(({ id, rating, points }) => ({ id, teacherText: rating, value: points })),
  }
  const rows = table.map(({ criteria: { id, teacher, student, standards }, performance }) => ({
    id,
    header: false,
    teacherText: teacher,
    studentText: student,
    learningStandardItem: standards,
    ratingList: performance.map((cell) => ({
      id: cell.id,
      teacherText: cell.teacher,
      studentText: cell.student,
      value: cell.points,
    })),
  }))
  // The sequence is taken from the places in the grid, so moved rows and cells need no renumbering
  // before: the head gets 0, the first row 1.
  const criteriaList = [head, ...rows].map((criterion, sortSequence) => ({
    ...criterion,
    sortSequence,
    ratingList: criterion.ratingList.map((rating, place) => ({ ...rating, sortSequence: place })),
  }))
  return { ...rubric, criteriaList }
}

/** Outside advanced mode a cell is worth its column's points. */
export function withColumnPoints(rubric: GroomedRubric): GroomedRubric {
  // With header points 4 and 2, a row's first two cells become 4 and 2, and a third, which has no
  // column above it, becomes 0.
  if (rubric.advanced) return rubric
  const table = rubric.table.map((row) => ({
    ...row,
    performance: row.performance.map((cell, column) => ({ ...cell, points: rubric.header[column]?.points ?? 0 })),
  }))
  return { ...rubric, table }
}

function toRow({
  id,
  teacherText = '',
  studentText = '',
  learningStandardItem,
  ratingList,
}: RubricCriterion): RubricRow {
  return {
    criteria: { id, teacher: teacherText, student: studentText, standards: learningStandardItem },
    performance: inOrder(ratingList).map((rating) => ({
      id: rating.id,
      teacher: rating.teacherText ?? '',
      student: rating.studentText ?? '',
      points: rating.value ?? 0,
    })),
  }
}

function inOrder<Item extends { sortSequence?: number }>(items: readonly Item[] = []): Item[] {
  // toSorted leaves the stored list as it is and keeps equal items in their order; an item without
  // a sequence counts as 0.
  return items.toSorted((one, other) => (one.sortSequence ?? 0) - (other.sortSequence ?? 0))
}
