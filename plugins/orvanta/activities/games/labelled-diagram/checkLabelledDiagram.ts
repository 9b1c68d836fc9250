/*
 * Collects what is still wrong with a diagram: no picture, whatever checkRows finds, labels
 * without a dot and dots without a label. An empty list means that none of these was found.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRows, listBegunRows, problemAt } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { pictureOf, pointsOf } from './diagramData.ts'

export function checkLabelledDiagram(blob: BuilderBlob): ActivityProblem[] {
  const { noPicture, noDot, noLabel } = lang.activity.problems
  const points = pointsOf(blob)
  // Row numbers are also the indices of the points, so the two can be compared in both directions.
  const labelled = listBegunRows(blob, [0]).map(({ row }) => row)
  return [
    ...(pictureOf(blob) ? [] : [{ message: noPicture }]),
    ...checkRows(blob, [0], ACTIVITY_CONSTANTS.GAMES.LABELLED_DIAGRAM),
    ...labelled.filter((row) => !points[row]).map((row) => problemAt(row, 0, noDot)),
    ...points.flatMap((point, row) => (point && !labelled.includes(row) ? [problemAt(row, 0, noLabel)] : [])),
  ]
}
