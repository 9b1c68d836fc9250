/*
 * Turns the status of an assignment into a label, a tone for its tag and the tests behind the
 * grade filters. Label and tone look at the flags before the status, so a flagged row reads the
 * same whatever its status is. What counts as turned in is decided once, in isTurnedIn.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ASSIGNMENT_TRACKER_STATES } from '../../shell/ASSIGNMENT_TRACKER_STATES.ts'

const { CREATED, OPENED, COMPLETED } = ASSIGNMENT_TRACKER_STATES.STATUS

const LABELS = { CREATED: 'notStarted', OPENED: 'inProgress', COMPLETED: 'turnedIn', REVIEWED: 'reviewed' } as const

export const isTurnedIn = (status: string) => status === COMPLETED || status === 'REVIEWED'

interface Work {
  status: string
  /** For its teachers. */
  isToScore?: boolean
  /** For its student. */
  isGivenBack?: boolean
}

/**
 * isToScore goes before isGivenBack if both are set. A status that LABELS does not know falls back
 * to the text for not started.
 */
export function labelOfStatus({ status, isToScore, isGivenBack }: Work): string {
  if (isToScore) return lang.class.teacher.dashboard.assignmentStatusList.toScore
  if (isGivenBack) return lang.class.assignments.givenBack
  return lang.class.assignments.tabs.grades.filters[LABELS[status as keyof typeof LABELS] ?? 'notStarted']
}

/** The kind of its tag. */
export function toneOfStatus({ status, isToScore, isGivenBack }: Work): string {
  if (isToScore || isGivenBack) return 'warning'
  // COMPLETED and REVIEWED are a success, OPENED is info, and anything else has an empty tone.
  return isTurnedIn(status) ? 'success' : status === OPENED ? 'info' : ''
}

/** By the keys of their texts. */
export const GRADE_FILTERS = {
  all: () => true,
  notStarted: (status: string) => status === CREATED,
  inProgress: (status: string) => status === OPENED,
  turnedIn: isTurnedIn,
  // The exact opposite of turnedIn, so it takes in CREATED, OPENED and a status unknown here.
  notTurnedIn: (status: string) => !isTurnedIn(status),
}
