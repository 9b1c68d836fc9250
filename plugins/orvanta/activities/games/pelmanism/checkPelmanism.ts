/*
 * Collects the problems of a dataset of pairs: first those of its rows, then repeated entries. The
 * second column is looked at only in the mode for related pairs.
 */
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRepeats, checkRows, lookOf } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'

const { TEXT, ROWS, MODE } = ACTIVITY_CONSTANTS.GAMES.PELMANISM

/** Too many rows are no fault: the game takes the first. */
export function checkPelmanism(blob: BuilderBlob): ActivityProblem[] {
  const columns = blob.pelmanismMode === MODE.DIFFERENT ? [0, 1] : [0]
  // A copy with its own MAX, as the game still cuts its rows by the shared one.
  const limits = { TEXT, ROWS: { ...ROWS, MAX: Number.POSITIVE_INFINITY } }
  return [...checkRows(blob, columns, limits), ...checkRepeats(blob, columns, lookOf)]
}
