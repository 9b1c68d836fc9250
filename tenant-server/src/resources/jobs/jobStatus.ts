/*
 * Reads a job's row and answers its owner with it. `findJob` checks no rights, so the route has to
 * compare the owner itself.
 */
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import type { JobStatus, Reason } from './JobKind.ts'

export interface Job {
  id: string
  ownerId: string
  kind: string
  filename: string
  status: JobStatus
  result: Record<string, unknown>
  reasons: Reason[]
  startTime: number
  endTime: number | null
}

/** How a job stands, for whoever has started it. */
export const jobStatus = resource({
  'GET /job/:id': {
    access: 'signed-in',
    answer: ({ db, user, params }) => {
      const job = findJob(db, params.id)
      // An unknown id leaves `job` undefined and is refused just like somebody else's, so the
      // answer doesn't tell whether such a job exists.
      if (job?.ownerId !== user.id) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const { result, ...record } = job
      // The record is spread last, so a result with a field such as `status` can't hide the job's
      // own.
      return { ...result, ...record }
    },
  },
})

export function findJob(db: Store, id: string): Job | undefined {
  const row = db.one<Omit<Job, 'result' | 'reasons'> & { result: string; reasons: string }>(
    `SELECT id, owner_id AS ownerId, kind, file_name AS filename, status, result, reasons, started_at AS startTime,
       ended_at AS endTime
     FROM job WHERE id = ?`,
    id,
  )
  return row && { ...row, result: JSON.parse(row.result), reasons: JSON.parse(row.reasons) }
}
