/*
 * Turns stored imports into the records of the job list, and gives the statuses and kinds to
 * choose from. The labels come from the English strings, and the user's permissions decide which
 * kinds, and so which jobs, are seen.
 */
import config from '#strings/en-US/config.json' with { type: 'json' }
import { JOB_TYPE_IDS, type JobRecord, type Named } from '../../../contract/setup.ts'
import type { User } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import type { Reason } from '../jobs/JobKind.ts'

const { statuses, types } = config.jobView

/**
 * `map` passes the index as `sortSeq`, so the statuses keep the order of the strings.
 */
export const JOB_STATUSES = Object.entries(statuses).map(toReference)

/**
 * `code` stands after the spread, as it replaces the id that `toReference` puts there.
 */
const TYPES = (['STAFF', 'STUDENT', 'MARKETING'] as const).map((kind) => ({
  ...toReference([JOB_TYPE_IDS[kind], types[kind]], 0),
  code: kind,
}))

/** Whoever may start a kind of import sees all of that kind. */
export function jobTypesFor({ permissions }: User): Named[] {
  return TYPES.filter(({ code }) =>
    permissions.includes(code === 'MARKETING' ? 'MARKETING_REGISTRATION_MANAGE' : 'USER_MANAGE'),
  )
}

export type ListedJob = JobRecord & { userId: string }

/** The imports that a user may see. */
export function listJobs(db: Store, user: User): ListedJob[] {
  const visible = jobTypesFor(user)
  // Latest first. Whoever has no full name is shown by login, and failed rows are counted afresh,
  // while the other counts are stored.
  return db
    .all<Omit<ListedJob, 'status' | 'type' | 'reasons'> & { reasons: string }>(
      `SELECT job.id, file_name AS filename, status AS statusId, type_id AS typeId, started_at AS startTime,
         ended_at AS endTime, reasons, added, changed, unchanged, owner_id AS userId,
         coalesce(nullif(trim(first_name || ' ' || last_name), ''), login) AS username,
         (SELECT count(*) FROM user_import_error WHERE job_id = job.id) AS failed
       FROM job JOIN user_import ON job_id = job.id JOIN account ON account.id = owner_id
       ORDER BY job.rowid DESC`,
    )
    .flatMap((job) => {
      // A job whose kind the user may not start finds no type, and drops out below.
      const type = visible.find(({ id }) => id === job.typeId)?.name
      const reasons = (JSON.parse(job.reasons) as Reason[]).map(({ key }) => key)
      return type ? [{ ...job, type, reasons, status: statuses[job.statusId] }] : []
    })
}

function toReference([id, name]: [string, string], sortSeq: number) {
  return { id, name, code: id, description: name, ShortName: name, referenceType: '', active: true, sortSeq }
}
