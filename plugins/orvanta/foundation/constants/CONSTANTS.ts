import { PROTOCOL } from './PROTOCOL.ts'

/** Modes, statuses and storage keys of lessons, sessions and learners. */
export const CONSTANTS = {
  CARD: { MODE: { FULL: 'full', THUMB: 'thumb' } },
  COLLAB: {
    MODE: { LEARNER: 'learner' },
    SOURCE: { ORVANTA: PROTOCOL.SOURCE.orvanta, SCRIBORAQ: PROTOCOL.SOURCE.scriboraq },
    V3: PROTOCOL.VERSION.v3,
  },
  DEVICE: { TYPE: { DESKTOP: 'desktop' } },
  LEARNER: {
    MODE: { STANDALONE: 0, TWS: 1 },
    ASSESSMENT_MODE: { PREVIEW: 'mode-preview', INTERACTIVE: 'mode-interactive', REVIEW: 'mode-review' },
  },
  LESSON: { MODE: { BUILDER: 0, PRESENTER: 1, ASSESSMENT: 2 } },
  PERMISSIONS: { STUDENT_PERMISSION: 'STUDENT_CLASS_JOIN' },
  POLL_STATUS: { PAUSED: 'PAUSED', RESUMED: 'RESUMED', STARTED: 'STARTED', STOPPED: 'STOPPED' },
  PRESENTER: { IWB: 'instantwhiteboard', CHOOSE_LESSON: 'chooselesson', SECTION: 'section', JOIN: 'join' },
  RESPONSE_STATUS: { CORRECT: 'CORRECT', INCORRECT: 'INCORRECT', ANSWERED: 'ANSWERED' },
  QUESTION_SET_MODE: { POLL: 'Poll', ASSESSMENT: 'Assessment' },
  SCORE_STATUS: { SCORED: 'SCORED' },
  SESSION_STATUS: { PAUSED: 'PAUSED' },
  /** Learners' devices already hold data under these names, the misspelt one too. */
  STORAGE: {
    DEVICE_ID: 'deviceId',
    GROUPINGS: 'groupings',
    IS_JOINED: 'isJoined',
    /** Followed by the user's id: notes of lessons that are on their way into a notebook. */
    LEFT_NOTES: 'left-notes/',
    ROSTER: 'roster',
    SECTION_ID: 'secrionId',
    SERVERS: 'servers',
    SESSION_CODE: 'sessionCode',
    SESSION_LIST: 'sessionList',
    STUDENT_ENROLLED: 'studentEnrolled',
    USER_ID: 'studentId',
    USER_NAME: 'studentName',
    USER_TOKEN: 'userToken',
  },
} as const
