import { ACTIVITY_CONSTANTS, type GameType } from '../ACTIVITY_CONSTANTS.ts'
import { checkRows } from '../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../document/LearningActivity.ts'
import type { ActivityEngine } from '../engine/ActivityEngine.ts'
import type { ActivityGame } from '../engine/ActivityGame.ts'
import type { LayoutName } from '../engine/LAYOUTS.ts'

export interface GameEntry {
  layout: LayoutName
  /** Fetches the game's class. A type without one can't be played. */
  load?(): Promise<new (engine: ActivityEngine) => ActivityGame>
  /** What keeps a table from being played. The builder and the player both ask; it needs no page. */
  validate?(blob: BuilderBlob): ActivityProblem[]
}

const LIMITS = ACTIVITY_CONSTANTS.GAMES

/** A new game is a folder and a row. */
export const GAMES: Partial<Record<GameType, GameEntry>> = {
  CATEGORIZE: { layout: 'GAME_BOTTOM_ITEMS_TOP' },
  CROSSWORD: { layout: 'GAME_LEFT_ITEMS_RIGHT' },
  FLASH_CARD: {
    layout: 'GAME_CENTER_ITEMS_CENTER',
    load: async () => (await import('./flashcards/FlashcardsGame.ts')).FlashcardsGame,
    validate: (blob) => checkRows(blob, [0, 1], LIMITS.FLASH_CARD),
  },
  LABELLED_DIAGRAM: { layout: 'LABELLED_DIAGRAM_GAME' },
  MATCHING: { layout: 'GAME_LEFT_ITEMS_RIGHT', validate: (blob) => checkRows(blob, [0, 1], LIMITS.MATCHING) },
  MISSING_WORDS: { layout: 'GAME_LEFT_ITEMS_RIGHT' },
  PELMANISM: { layout: 'GAME_CENTER_ITEMS_CENTER' },
  SEQUENCING: { layout: 'GAME_LEFT_ITEMS_RIGHT' },
  TEST_GAME: { layout: 'TEST_LAYOUT', load: async () => (await import('./test-game/TestGame.ts')).TestGame },
  TIMELINE: { layout: 'GAME_BOTTOM_ITEMS_TOP' },
  VENN_DIAGRAM: { layout: 'GAME_RIGHT_ITEMS_LEFT' },
  WORD_JUMBLE: { layout: 'GAME_BOTTOM_ITEMS_TOP' },
  WORD_SEARCH: { layout: 'GAME_LEFT_ITEMS_RIGHT' },
}
