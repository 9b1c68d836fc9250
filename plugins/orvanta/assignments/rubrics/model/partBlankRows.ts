import { hasContent } from '#question-types/rules/plainText.ts'
import { emptyRow } from './editGrid.ts'
import type { GroomedRubric, RubricRow, ViewTexts } from './Rubric.ts'

/**
 * The rubric without the rows that nobody has filled in, which would count in its maximum points and wait for a rating,
 * and those rows anew. One that has gradings keeps its rows, and so does one that has no others.
 */
export function partBlankRows(rubric: GroomedRubric, now: number): { filled: GroomedRubric; blank: RubricRow[] } {
  const table = rubric.table.filter((row) => !isBlank(row))
  if (rubric.usedInGradedAssignment || table.length === 0) return { filled: rubric, blank: [] }
  const blank = rubric.table
    .filter(isBlank)
    .map(({ performance }, index) => emptyRow(performance, now - (index + 1) * performance.length))
  return { filled: { ...rubric, table }, blank }
}

const isBlank = ({ criteria, performance }: RubricRow): boolean =>
  !criteria.standards && ![criteria, ...performance].some(hasText)

const hasText = ({ teacher, student }: ViewTexts): boolean => hasContent(teacher) || hasContent(student)
