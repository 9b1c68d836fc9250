import { sum } from '#foundation/utils/numbers.ts'
import type { CriteriaGrade, Rubric, RubricCriterion, RubricGrading } from './Rubric.ts'

/** The criteria that are graded. */
export const rowsOf = ({ criteriaList = [] }: Rubric): RubricCriterion[] => criteriaList.filter(({ header }) => !header)

export const greatestPoints = (points: readonly number[]): number => Math.max(0, ...points)

export const rowMaxPoints = ({ ratingList = [] }: RubricCriterion): number =>
  greatestPoints(ratingList.map(({ value = 0 }) => value))

export const maxPoints = (rubric: Rubric): number => sum(rowsOf(rubric).map(rowMaxPoints))

export function gradeOf(grading: RubricGrading | undefined, { id }: RubricCriterion): CriteriaGrade | undefined {
  return grading?.criteriaGradeDTOs.find(({ rubricCriteria }) => rubricCriteria.id === id)
}

/** The sum of the chosen ratings; null while none is chosen. */
export function rubricScore(rubric: Rubric, grading: RubricGrading | undefined): number | null {
  const chosen = rowsOf(rubric).flatMap((row) => {
    const ratingId = gradeOf(grading, row)?.rubricCriteriaRatingSelected.id
    return row.ratingList?.filter(({ id }) => ratingId && id === ratingId) ?? []
  })
  return chosen.length > 0 ? sum(chosen.map(({ value = 0 }) => value)) : null
}
