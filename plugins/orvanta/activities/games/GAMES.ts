import { ACTIVITY_CONSTANTS, type GameType } from '../ACTIVITY_CONSTANTS.ts'
import { checkRows } from '../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../document/LearningActivity.ts'

export interface GameEntry {
  /** What keeps a table from being played. The builder and the player both ask; it needs no page. */
  validate?(blob: BuilderBlob): ActivityProblem[]
}

const LIMITS = ACTIVITY_CONSTANTS.GAMES

/** A new game is a folder and a row. */
export const GAMES: Partial<Record<GameType, GameEntry>> = {
  FLASH_CARD: { validate: (blob) => checkRows(blob, [0, 1], LIMITS.FLASH_CARD) },
  MATCHING: { validate: (blob) => checkRows(blob, [0, 1], LIMITS.MATCHING) },
}
