import { sum } from '#foundation/utils/numbers.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { CriteriaGrade, Rubric, RubricCriterion, RubricGrading } from './Rubric.ts'

/** The criteria that are graded. Rows that nobody has described yet wait in the builder, unless there are no others. */
export function rowsOf({ criteriaList = [] }: Rubric): RubricCriterion[] {
  const rows = criteriaList.filter(({ header }) => !header)
  return rows.every(isBlank) ? rows : rows.filter((row) => !isBlank(row))
}

function isBlank({ learningStandardItem, ratingList = [], ...criterion }: RubricCriterion): boolean {
  const texts = [criterion, ...ratingList].flatMap(({ teacherText, studentText }) => [teacherText, studentText])
  return !learningStandardItem && !texts.some(hasContent)
}

export const greatestPoints = (points: readonly number[]): number => Math.max(0, ...points)

export const rowMaxPoints = ({ ratingList = [] }: RubricCriterion): number =>
  greatestPoints(ratingList.map(({ value = 0 }) => value))

export const maxPoints = (rubric: Rubric): number => sum(rowsOf(rubric).map(rowMaxPoints))

export function gradeOf(grading: RubricGrading | undefined, { id }: RubricCriterion): CriteriaGrade | undefined {
  return grading?.criteriaGradeDTOs.find(({ rubricCriteria }) => rubricCriteria.id === id)
}

/** Without the grades of rows and levels that the rubric no longer has: the school takes none of a grading with such. */
export function withoutLostGrades(rubric: Rubric, grading: RubricGrading): RubricGrading {
  const rows = rowsOf(rubric)
  const criteriaGradeDTOs = grading.criteriaGradeDTOs.filter(({ rubricCriteria, rubricCriteriaRatingSelected }) =>
    rows.some(
      (row) => row.id === rubricCriteria.id && row.ratingList?.some(({ id }) => id === rubricCriteriaRatingSelected.id),
    ),
  )
  return { ...grading, criteriaGradeDTOs }
}

/** The sum of the chosen ratings; null while none is chosen. */
export function rubricScore(rubric: Rubric, grading: RubricGrading | undefined): number | null {
  const chosen = rowsOf(rubric).flatMap((row) => {
    const ratingId = gradeOf(grading, row)?.rubricCriteriaRatingSelected.id
    return row.ratingList?.filter(({ id }) => ratingId && id === ratingId) ?? []
  })
  return chosen.length > 0 ? sum(chosen.map(({ value = 0 }) => value)) : null
}
