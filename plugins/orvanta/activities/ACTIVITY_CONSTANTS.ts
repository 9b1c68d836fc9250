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
  /** Folders of the application's own files, relative to its page. */
  ICONS_LOCATION: 'images/activities/icons',
  THEMES_LOCATION: 'images/activities/themes',
} as const
