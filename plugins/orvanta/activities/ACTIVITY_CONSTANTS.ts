import { namesOf } from '#foundation/constants/namesOf.ts'

const table = (leastRows: number, mostRows: number, characters = 60) => ({
  TEXT: { CHARACTER_LIMIT: { MAX: characters } },
  ROWS: { MIN: leastRows, MAX: mostRows },
})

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
  /** The most that any activity's table has. Room for a billion rows, which a file may name, would end the page. */
  TABLE: { ROWS: 5000, COLUMNS: 20 },
  /** What a game's table may hold. `ROWS.MAX` counts the rows that are played. */
  GAMES: {
    CATEGORIZE: { ...table(2, 40), CATEGORIES: { MIN: 2, MAX: 5 } },
    CROSSWORD: { ...table(2, 20, 120), LETTERS: { MIN: 2, MAX: 15 } },
    FLASH_CARD: table(1, Number.POSITIVE_INFINITY, 200),
    LABELLED_DIAGRAM: { ...table(2, 14), SECTIONS: { MAX_ITEMS_PER_SECTION: 7 } },
    MATCHING: table(2, 30),
    MISSING_WORDS: table(1, 20, 200),
    PELMANISM: { ...table(2, 12), MODE: namesOf('CLONE', 'DIFFERENT') },
    SEQUENCING: table(2, 20),
    TIMELINE: { ...table(2, 10), MODE: namesOf('YEAR', 'DATE', 'LABEL') },
    VENN_DIAGRAM: { ...table(2, 12), SECTIONS: { MAX: 3, MAX_ITEMS_PER_SECTION: 4 } },
    WORD_JUMBLE: { ...table(1, 20), LETTERS: { MIN: 2, MAX: 15 } },
    WORD_SEARCH: { ...table(2, 12), LETTERS: { MIN: 2, MAX: 12 } },
  },
  /** Folders of the application's own files, relative to its page. */
  ICONS_LOCATION: 'images/activities/icons',
  THEMES_LOCATION: 'images/activities/themes',
  IMAGE_ASSET_LOCATION: 'images/activities/assets',
  SOUND_ASSET_LOCATION: 'images/activities/sounds',
} as const

export type GameType = keyof typeof ACTIVITY_CONSTANTS.GAME_TYPES
