import { namesOf } from '#foundation/constants/namesOf.ts'

export const ACTIVITY_CONSTANTS = {
  GAME_TYPES: namesOf(
    'CATEGORIZE',
    'CONVEYOR_BELT',
    'CROSSWORD',
    'FLASH_CARD',
    'LABELLED_DIAGRAM',
    'MATCHING',
    'MISSING_WORDS',
    'PELMANISM',
    'SEQUENCING',
    'TEST_GAME',
    'TIMELINE',
    'VENN_DIAGRAM',
    'WORD_JUMBLE',
    'WORD_SEARCH',
  ),
  /** What a game's table may hold. `ROWS.MAX` counts the rows that are played. */
  GAMES: {
    FLASH_CARD: { TEXT: { CHARACTER_LIMIT: { MAX: 200 } }, ROWS: { MIN: 1, MAX: Number.POSITIVE_INFINITY } },
    MATCHING: { TEXT: { CHARACTER_LIMIT: { MAX: 60 } }, ROWS: { MIN: 2, MAX: 30 } },
  },
  /** Folders of the application's own files, relative to its page. */
  ICONS_LOCATION: 'images/activities/icons',
  THEMES_LOCATION: 'images/activities/themes',
  IMAGE_ASSET_LOCATION: 'images/activities/assets',
  SOUND_ASSET_LOCATION: 'images/activities/sounds',
} as const

export type GameType = keyof typeof ACTIVITY_CONSTANTS.GAME_TYPES
