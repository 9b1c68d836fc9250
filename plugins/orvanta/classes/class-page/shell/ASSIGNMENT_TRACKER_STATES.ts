/*
 * Names the states of an assignment tracker and groups them: everything in progress is also open,
 * nothing open is closed, and NON_DELETED is in none of the lists.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'

export const ASSIGNMENT_TRACKER_STATES = {
  STATUS: namesOf(
    'CREATED',
    'OPENED',
    'COMPLETED',
    'STARTED',
    'NOT_STARTED',
    'IN_PROGRESS',
    'TURNED_IN',
    'SCORED',
    'CLOSED',
    'NON_DELETED',
  ),
  OPEN_STATUS: ['CREATED', 'OPENED', 'STARTED', 'NOT_STARTED', 'IN_PROGRESS', 'SCORED'] as readonly string[],
  IN_PROGRESS: ['STARTED', 'OPENED', 'IN_PROGRESS'] as readonly string[],
  CLOSE_STATUS: ['TURNED_IN', 'CLOSED', 'COMPLETED'] as readonly string[],
}
