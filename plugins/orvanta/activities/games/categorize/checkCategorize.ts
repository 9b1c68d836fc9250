/*
 * Finds what keeps a table from being sorted into categories, and does the grouping that this
 * rests on. The game groups its rows with the same function, so labels that count as one here also
 * share a column there.
 */
import { foldCase } from '#foundation/locale/foldCase.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRows, listBegunRows, problemAt } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'

const LIMITS = ACTIVITY_CONSTANTS.GAMES.CATEGORIZE

export function checkCategorize(blob: BuilderBlob): ActivityProblem[] {
  const { MIN, MAX } = LIMITS.CATEGORIES
  const { tooFewCategories, tooManyCategories } = lang.activity.problems
  const problems = checkRows(blob, [{ column: 0, isText: true }, 2], LIMITS)
  const categories = groupByCategory(listBegunRows(blob, [0]), ({ cells }) => cells[0]?.text ?? '')
  if (categories.length < MIN) problems.push({ message: stringFormat(tooFewCategories, MIN) })
  // Each surplus category is reported once, at its first row: with room for 5, a sixth one gives a
  // single problem.
  return [...problems, ...categories.slice(MAX).map(({ rows }) => problemAt(rows[0]!.row, 0, tooManyCategories, MAX))]
}

/** In the order of their first mention. Labels that are equal but for capitals and the blanks around them are one. */
export function groupByCategory<Row>(rows: Row[], labelOf: (row: Row) => string): { label: string; rows: Row[] }[] {
  // Normalizing makes an accented letter equal however it is encoded. Rows with a blank label end
  // up in no group.
  const labels = rows.map((row) => labelOf(row).trim().normalize())
  const keys = labels.map(foldCase)
  return [...new Set(keys)]
    .filter(Boolean)
    .map((key) => ({ label: labels[keys.indexOf(key)]!, rows: rows.filter((_, index) => keys[index] === key) }))
}
