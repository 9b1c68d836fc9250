import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { GAMES } from '../games/GAMES.ts'
import { convertToBuilder } from './builderForm.ts'
import { rowOfType } from './gameTypes.ts'
import type { ActivityProblem, BuilderBlob, LearningActivityDocument } from './LearningActivity.ts'

/** Whether an activity is complete enough to be played, by the same check as in the builder. */
export function isValidPlayerData(document: LearningActivityDocument): boolean {
  try {
    return findProblems(document.type, convertToBuilder(document).blob).length === 0
  } catch (error) {
    // Its settings may be of any kind, and the page around the game is to stay.
    ErrorLog.warn('isValidPlayerData', error)
    return false
  }
}

/** A type without a check has no problems. */
export function findProblems(type?: string, blob: BuilderBlob = {}): ActivityProblem[] {
  return rowOfType(GAMES, type)?.validate?.(blob) ?? []
}
