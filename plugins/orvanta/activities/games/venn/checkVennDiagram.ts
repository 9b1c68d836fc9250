/*
 * Looks for problems in the Venn diagram's sections one by one. checkSection counts rows within
 * its section, and checkVennDiagram then turns them into rows of the stored table and puts the
 * section's name into the message.
 */
import { foldCase } from '#foundation/locale/foldCase.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { isFilled, problemAt } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { hasMoreLetters } from '../../document/letters.ts'
import { readSections, SECTION_NAMES, type VennSection } from './vennSections.ts'

const { TEXT, SECTIONS } = ACTIVITY_CONSTANTS.GAMES.VENN_DIAGRAM

/** A message names the section and the row in that section's table; `row` is the one in the stored table. */
export function checkVennDiagram(blob: BuilderBlob): ActivityProblem[] {
  const sections = readSections(blob)
  return sections.flatMap((section, index) => {
    const name = SECTION_NAMES[index]!
    // The overlap may stay empty, but each circle needs an item. A title is compared with the
    // filled sections before it, so of two equal titles just the later one is reported.
    const problems = hasItems(section)
      ? checkSection(section, sections.slice(0, index).filter(hasItems))
      : name === 'overlap'
        ? []
        : [{ message: lang.activity.problems.emptyCircle }]
    // A problem without a row, like that of an empty circle, stays without one.
    return problems.map(({ row, column, message }: ActivityProblem) => ({
      row: row === undefined ? undefined : section.items[row]?.row,
      column,
      message: stringFormat(lang.activity.problems.inSection, lang.activity.builder.templates.venn[name], message),
    }))
  })
}

const hasItems = ({ items }: VennSection) => items.some(({ cell }) => isFilled(cell))

function checkSection({ title, items }: VennSection, earlier: VennSection[]): ActivityProblem[] {
  const { noTitle, sameTitle, tooLong, fullSection } = lang.activity.problems
  const limit = TEXT.CHARACTER_LIMIT.MAX
  const isTooLong = (text?: string | null) => hasMoreLetters(text ?? '', limit)
  const isTaken = earlier.some((other) => foldCase(other.title.trim()) === foldCase(title.trim()))
  // At most one fault is reported for a title, the first that applies: missing, then taken, then
  // too long.
  const titleFault = (!title.trim() && noTitle) || (isTaken && sameTitle) || (isTooLong(title) && tooLong)
  // The row is noted before blank ones drop out, so with row 1 blank the filled rows are still 0
  // and 2.
  const filled = items.flatMap(({ cell }, row) => (isFilled(cell) ? [{ cell, row }] : []))
  const most = SECTIONS.MAX_ITEMS_PER_SECTION
  return [
    ...(titleFault ? [problemAt(0, 0, titleFault, limit)] : []),
    ...filled.filter(({ cell }) => isTooLong(cell.text)).map(({ row }) => problemAt(row, 2, tooLong, limit)),
    ...filled.slice(most, most + 1).map(({ row }) => problemAt(row, 2, fullSection, most)),
  ]
}
