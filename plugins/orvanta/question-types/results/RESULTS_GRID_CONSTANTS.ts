/*
 * Holds the fixed words of the results: kinds of cells, modes, and a class and an icon for a
 * status.
 */
import { ACTIVITY_TYPES } from '#assessment/model/Constants.ts'

export const RESULTS_GRID_CONSTANTS = {
  ACTIVITY_TYPES,
  CELL_TYPES: { STUDENT: 'student', QUESTION: 'question' },
  MODES: { SCORING_MODE: 'scoring', LIVE_MODE: 'live' },
  STATUS_CLASS_MAP: {
    ANSWERED: 'answered',
    CORRECT: 'correct',
    CURRENT: 'current',
    INCORRECT: 'incorrect',
    MANUALLY_SCORED: 'manually-scored',
    NOT_ATTEMPTED: 'not-attempted',
    NOT_SCORED: 'not-scored',
    PARTIALLY_CORRECT: 'partially-correct',
    SCORABLE: 'scorable',
    SKIPPED: 'skipped',
  },
} as const

/**
 * Taken from the keys of the class map, so a status added there is at once a `CellStatus`, and
 * `STATUS_ICONS` doesn't compile until it has an icon. NOT_SCORED has a class but can't be the
 * status of a cell.
 */
export type CellStatus = Exclude<keyof typeof RESULTS_GRID_CONSTANTS.STATUS_CLASS_MAP, 'NOT_SCORED'>

/** No status is told by its colour alone. In the order of the legend. */
export const STATUS_ICONS: Record<CellStatus, string> = {
  CORRECT: 'p-icon-check',
  PARTIALLY_CORRECT: 'p-icon-transparency-icon',
  INCORRECT: 'p-icon-times',
  SCORABLE: 'p-icon-pencil',
  MANUALLY_SCORED: 'p-icon-person',
  ANSWERED: 'p-icon-circle',
  SKIPPED: 'p-icon-arrow-right',
  CURRENT: 'p-icon-eye',
  NOT_ATTEMPTED: 'p-icon-minus',
}
