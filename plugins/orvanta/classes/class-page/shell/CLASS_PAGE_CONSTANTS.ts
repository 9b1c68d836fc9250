/*
 * Holds the fixed names of window states, actions, selections and badges. Similar names can have
 * different values: `ACTIONS.CLOSE` is `close`, but `WINDOW_STATES.CLOSE` is `closed`. `as const`
 * keeps the strings as literal types, so comparing one with a value outside its type is a compile
 * error.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'

/** Shared with the windows in which badges are made and awarded. */
export const CLASS_PAGE_CONSTANTS = {
  WINDOW_STATES: { OPEN: 'open', CLOSE: 'closed' },
  ACTIONS: {
    CLOSE: 'close',
    TAB_INDIVIDUAL: 'tab-individual',
    TAB_GROUPS: 'tab-groups',
    TOGGLE_MULTISELECT: 'toggle-multiselect',
    SELECT_ALL: 'select-all',
    UNDO: 'undo',
    SELECT_BADGE: 'select-badge',
  },
  BADGE_PANEL_ACTIONS: { CLOSE: 'close' },
  SELECTION_STATE: { STUDENT: 'student-selection', GROUP: 'group-selection' },
  TAB_SELECTION: { POSITIVE: 'positive', NEGATIVE: 'negative' },
  BUILDER_ACTIONS: namesOf('RESET_FORM'),
  BADGE_SHAPES: namesOf('SHIELD', 'SHIELD_INSET_CORNER', 'FANCY_SHIELD', 'SEAL'),
  BADGE_TYPES: namesOf('POSITIVE', 'NEGATIVE'),
  EMPTYSTATE: { CREATE: { CLASS: 'CREATE-CLASS', BADGE: 'CREATE-BADGE' } },
} as const

/**
 * Exported on its own, apart from the object above.
 */
export const CLASS_FEATURES = namesOf(
  'SHARE_CONTENT',
  'ASSIGNMENTS',
  'STUDENT_ACCOUNTS',
  'PARENT_APP',
  'ASSESSMENTS',
  'RESULTS_HISTORY',
  'AWARD_BADGES',
)
