/*
 * Reports sentences without a gap, besides what checkRows finds by this game's limits. It counts
 * with listGaps, as the game does, so a stored position outside the sentence doesn't pass for a
 * gap.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { checkRows } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob, DatasetCell } from '../../document/LearningActivity.ts'
import { listGaps } from './gaps.ts'

export function checkMissingWords(blob: BuilderBlob): ActivityProblem[] {
  const check = (sentence: string, { selectedWords }: DatasetCell) =>
    listGaps(sentence, selectedWords).length > 0 ? undefined : lang.activity.problems.noGap
  return checkRows(blob, [{ column: 0, isText: true, check }], ACTIVITY_CONSTANTS.GAMES.MISSING_WORDS)
}
