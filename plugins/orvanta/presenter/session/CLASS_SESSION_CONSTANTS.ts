/*
 * Gathers the fixed strings of class sessions, such as the client types by which
 * ClassroomSessionService joins as presenter and picks out learners.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'

const { SESSION_SYNC, SESSION_PAUSE, SESSION_RESUME } = SESSION_MESSAGE_TYPES

/**
 * The const assertion keeps each value's literal type. SERVER is in capitals, unlike its
 * neighbours, so compare with the constant itself.
 */
export const CLASS_SESSION_CONSTANTS = {
  CLIENT_TYPE: {
    USER: 'user',
    LEARNER: 'learner',
    CONTROLLER: 'controller',
    PRESENTER: 'presenter',
    DOCUMENT: 'document',
    PROBE: 'probe',
    SERVER: 'SERVER',
  },
  MESSAGE_TYPE: { SESSION_SYNC, SESSION_PAUSE, SESSION_RESUME },
  TOKEN_STATUS: namesOf('ENDED', 'PAUSED', 'RESUMED', 'STARTED'),
  ROSTER_TYPES,
  ROSKELQ: { DEVICE_TYPE: 'roskelq', MESSAGE_TYPE: { RESPONSE: 'roskelq:response' } },
} as const

/** Stands where a class's id would, for the session without a class. */
export const AD_HOC = 'adhoc'
