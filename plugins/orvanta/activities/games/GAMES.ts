/*
 * Ties each type of game to its layout, a loader for its class and a check of its table. The
 * classes are imported only when `load` is called, so asking for a layout or checking a table
 * doesn't bring in the game's code. The checks are imported at once and thus come along wherever
 * this table is used. The table is partial: a lookup may give undefined, and callers have to allow
 * for a type without a row.
 */
import { ACTIVITY_CONSTANTS, type GameType } from '../ACTIVITY_CONSTANTS.ts'
import { checkRows } from '../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob } from '../document/LearningActivity.ts'
import type { ActivityEngine } from '../engine/ActivityEngine.ts'
import type { ActivityGame } from '../engine/ActivityGame.ts'
import type { LayoutName } from '../engine/LAYOUTS.ts'
import { checkCategorize } from './categorize/checkCategorize.ts'
import { checkCrossword } from './crossword/checkCrossword.ts'
import { checkLabelledDiagram } from './labelled-diagram/checkLabelledDiagram.ts'
import { checkMissingWords } from './missing-words/checkMissingWords.ts'
import { checkPelmanism } from './pelmanism/checkPelmanism.ts'
import { checkTimeline } from './timeline/checkTimeline.ts'
import { checkVennDiagram } from './venn/checkVennDiagram.ts'
import { checkWordJumble } from './word-jumble/checkWordJumble.ts'
import { checkWordSearch } from './word-search/checkWordSearch.ts'

/**
 * Only the layout is required. TEST_GAME, for one, has no `validate`, so callers can't count on
 * it.
 */
export interface GameEntry {
  layout: LayoutName
  /** Fetches the game's class. A type without one can't be played. */
  load?(): Promise<new (engine: ActivityEngine) => ActivityGame>
  /** What keeps a table from being played. The builder and the player both ask; it needs no page. */
  validate?(blob: BuilderBlob): ActivityProblem[]
}

/**
 * The checks below get the whole entry of their game, not single numbers.
 */
const LIMITS = ACTIVITY_CONSTANTS.GAMES

/** A new game is a folder and a row. */
export const GAMES: Partial<Record<GameType, GameEntry>> = {
  CATEGORIZE: {
    layout: 'GAME_BOTTOM_ITEMS_TOP',
    // Answers with the class itself, which the caller constructs with its engine. The path is
    // written out in full because bundlers need a literal to split the game's code off; a path put
    // together from the type would defeat that.
    load: async () => (await import('./categorize/CategorizeGame.ts')).CategorizeGame,
    validate: checkCategorize,
  },
  CROSSWORD: {
    layout: 'GAME_LEFT_ITEMS_RIGHT',
    load: async () => (await import('./crossword/CrosswordGame.ts')).CrosswordGame,
    validate: checkCrossword,
  },
  FLASH_CARD: {
    layout: 'GAME_CENTER_ITEMS_CENTER',
    load: async () => (await import('./flashcards/FlashcardsGame.ts')).FlashcardsGame,
    // Columns are counted from 0, so the first two are looked at.
    validate: (blob) => checkRows(blob, [0, 1], LIMITS.FLASH_CARD),
  },
  LABELLED_DIAGRAM: {
    layout: 'LABELLED_DIAGRAM_GAME',
    load: async () => (await import('./labelled-diagram/LabelledDiagramGame.ts')).LabelledDiagramGame,
    validate: checkLabelledDiagram,
  },
  MATCHING: {
    layout: 'GAME_LEFT_ITEMS_RIGHT',
    load: async () => (await import('./matching/MatchingGame.ts')).MatchingGame,
    // The same columns as for flash cards, but held to the limits of this game.
    validate: (blob) => checkRows(blob, [0, 1], LIMITS.MATCHING),
  },
  MISSING_WORDS: {
    layout: 'GAME_LEFT_ITEMS_RIGHT',
    load: async () => (await import('./missing-words/MissingWordsGame.ts')).MissingWordsGame,
    validate: checkMissingWords,
  },
  PELMANISM: {
    layout: 'GAME_CENTER_ITEMS_CENTER',
    load: async () => (await import('./pelmanism/PelmanismGame.ts')).PelmanismGame,
    validate: checkPelmanism,
  },
  SEQUENCING: {
    layout: 'GAME_LEFT_ITEMS_RIGHT',
    load: async () => (await import('./sequencing/SequencingGame.ts')).SequencingGame,
    // Only the first column matters here. With `randomizeItems` off, a table of 21 rows is refused
    // at row 21, since the game has room for 20.
    validate: (blob) => checkRows(blob, [0], LIMITS.SEQUENCING),
  },
  TEST_GAME: { layout: 'TEST_LAYOUT', load: async () => (await import('./test-game/TestGame.ts')).TestGame },
  TIMELINE: {
    layout: 'GAME_BOTTOM_ITEMS_TOP',
    load: async () => (await import('./timeline/TimelineGame.ts')).TimelineGame,
    validate: checkTimeline,
  },
  VENN_DIAGRAM: {
    layout: 'GAME_RIGHT_ITEMS_LEFT',
    load: async () => (await import('./venn/VennDiagramGame.ts')).VennDiagramGame,
    validate: checkVennDiagram,
  },
  WORD_JUMBLE: {
    layout: 'GAME_BOTTOM_ITEMS_TOP',
    load: async () => (await import('./word-jumble/WordJumbleGame.ts')).WordJumbleGame,
    validate: checkWordJumble,
  },
  WORD_SEARCH: {
    layout: 'GAME_LEFT_ITEMS_RIGHT',
    load: async () => (await import('./word-search/WordSearchGame.ts')).WordSearchGame,
    validate: checkWordSearch,
  },
}
