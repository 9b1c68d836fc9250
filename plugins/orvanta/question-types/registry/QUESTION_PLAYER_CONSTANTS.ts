/*
 * Gathers fixed names that question views share: modes, response statuses, style classes and the
 * marker stagger. The mode names are taken from the foundation constants under lower-case keys,
 * and `LearnerQuestionView` compares its `mode` with `MODES.interactive` before it lets a student
 * answer.
 */
import { FILL_BLANK_ANSWER_OPTION_CODES } from '#assessment/model/Constants.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { MARKER_STAGGER } from '../rules/markers.ts'

const { PREVIEW, INTERACTIVE, REVIEW } = CONSTANTS.LEARNER.ASSESSMENT_MODE

/**
 * `as const` makes these values literal and read-only for the type checker only; nothing is frozen
 * at run time.
 */
export const QUESTION_PLAYER_CONSTANTS = {
  MODES: { preview: PREVIEW, interactive: INTERACTIVE, review: REVIEW },
  RESPONSE_STATUS: { correct: 'CORRECT', incorrect: 'INCORRECT', answered: 'ANSWERED' },
  CLASSES: {
    options: { selected: 'selected-option', correct: 'correct-option', incorrect: 'incorrect-option' },
    feedbacks: {
      notSelected: 'feedback',
      correct: 'help-block feedback-block success active',
      incorrect: 'help-block feedback-block error active',
    },
  },
  ANSWER_OPTION_CODES: FILL_BLANK_ANSWER_OPTION_CODES,
  MARKER_STAGGER,
} as const

/** Of a question in the student's list. @public */
export const STATUS = namesOf('ANSWERED', 'CORRECT', 'INCORRECT', 'NOT_SEEN', 'NOT_SCORED', 'SKIPPED', 'UNANSWERED')
