/*
 * Turns an uploaded CSV file into an import job and answers questions about such jobs afterwards.
 * The upload routes end in startImport, which returns the job's id, while the work itself goes on
 * in importUsers or importMarketing. Account uploads first pass through importAccounts, which
 * refuses with 409 until the request answers the doubts found in the file. The reading routes
 * start from listJobs for the signed-in user, so changes and errors are queried by an id that was
 * looked up in that user's list first.
 */
import { readFile } from 'node:fs/promises'
import { z } from 'zod'
import { JOB_TYPE_IDS, type JobChange, type JobError, type JobFilter, SETUP_REFUSALS } from '../../../contract/setup.ts'
import type { User, UserType } from '../../auth/users.ts'
import type { CsvFile } from '../../csv/decodeCsv.ts'
import { id, line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { pageQuery, selectPage, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import type { JobCall } from '../jobs/JobKind.ts'
import { found, matching } from '../users/entityLists.ts'
import { importMarketing } from './importMarketing.ts'
import { findDoubts, importUsers, readUsers } from './importUsers.ts'
import { JOB_STATUSES, jobTypesFor, type ListedJob, listJobs } from './records.ts'

export const IMPORT_JOB = 'user-import'

const READ = ['USER_MANAGE', 'MARKETING_REGISTRATION_MANAGE'] as const
const upload = { limit: 2 * 1024 * 1024 }
const JOBS_ON_A_PAGE = 15

/**
 * Turns "12,15" into a set of 12 and 15. A field that isn't sent stays undefined, and
 * importAccounts tells the two apart: undefined means the administrator hasn't been asked yet,
 * while a set, even one that matches no row, counts as an answer.
 */
const rowNumbers = z
  .string()
  .regex(/^[\d,]*$/)
  .transform((list) => new Set(list.split(',').map(Number)))
  .optional()

/** What the administrator is asked before anything is made. */
const ofUsers = {
  /** Whether columns that aren't known are left out. */
  leavesOut: z.boolean().default(false),
  /** Whether several people may get the same password. */
  sharesPasswords: z.boolean().default(false),
  /** The rows that rename a known person. Those of other people fail. */
  renaming: rowNumbers,
  /** The rows that make an inactive account active. The others leave it as it is. */
  activating: rowNumbers,
}

const filter = z.object({
  statusId: line.optional(),
  typeId: line.optional(),
  startTime: z.number().optional(),
  endTime: z.number().optional(),
  userName: line.optional(),
  userId: line.optional(),
})

/** Accounts from a spreadsheet, and how each such import has ended. */
export const userImports = resource({
  'POST /tenantSetup/importStaff': {
    access: 'USER_MANAGE',
    upload,
    body: ofUsers,
    answer: (call) => importAccounts(call, 'STAFF'),
  },
  'POST /tenantSetup/importStudents': {
    access: 'USER_MANAGE',
    upload,
    body: ofUsers,
    answer: (call) => importAccounts(call, 'STUDENT'),
  },
  'POST /tenantSetup/uploadMarketing': {
    access: 'MARKETING_REGISTRATION_MANAGE',
    upload,
    body: { listedAt: z.number().int().min(0).optional() },
    answer: (call) => {
      // A time in the future is pulled back to now, and a missing one becomes now. With now at
      // 1000, 1500 gives 1000 and 400 stays 400.
      const listedAt = Math.min(call.body.listedAt ?? call.now, call.now)
      return startImport(call, JOB_TYPE_IDS.MARKETING, (job, file) => importMarketing(job, file, listedAt))
    },
  },
  'GET /job/status': { access: READ, answer: () => JOB_STATUSES },
  'POST /tenantSetup/getJobTypes': { access: READ, answer: ({ user }) => jobTypesFor(user) },
  'POST /tenantSetup/findJob': {
    access: READ,
    body: { query: line.default(''), filter: filter.default({}), pageNumber: pageQuery.pageNumber },
    answer: ({ db, user, body }) => {
      const jobs = matching(listJobs(db, user), body.query, ({ filename, username }) => `${filename} ${username}`)
      // Filtering comes before slicing, so page numbers count the jobs that pass and not the whole
      // list.
      return slicePage(passing(jobs, body.filter), { pageNumber: body.pageNumber, pageSize: JOBS_ON_A_PAGE })
    },
  },
  'POST /tenantSetup/getJobStaff': {
    access: READ,
    body: { query: line.default('') },
    answer: ({ db, user, body }) => {
      // The map is keyed by userId, so somebody with several imports appears once. Jobs of A, B
      // and A give two entries, A before B, and A carries the name from the later job in the list.
      const staff = new Map(listJobs(db, user).map(({ userId, username }) => [userId, { userId, userName: username }]))
      return matching([...staff.values()], body.query, ({ userName }) => userName)
    },
  },
  'POST /tenantSetup/getJob': {
    access: READ,
    body: { id },
    answer: ({ db, user, body }) => requireJob(db, user, body.id),
  },
  /** Whose accounts an import has changed, and what they were before. */
  'POST /tenantSetup/getJobChanges': {
    access: READ,
    body: { id, ...pageQuery },
    // The arguments are built before selectPage runs, so requireJob has looked the job up among
    // the user's own list before its rows are queried. The id joins job and row number: row 7 of
    // job "a" becomes "a7".
    answer: ({ db, user, body }) =>
      selectPage<Record<'id' | 'before' | 'after', string> & Record<'rowNumber' | 'hasNewPassword', number>>(db, body, {
        sql: `SELECT job_id || row_number AS id, row_number AS rowNumber, before, after, has_new_password AS hasNewPassword
              FROM user_import_change WHERE job_id = ?`,
        values: [requireJob(db, user, body.id).id],
        sorts: { rowNumber: 'rowNumber' },
        // Both states are stored as JSON text and the flag as a number, so they are parsed here
        // and 1 becomes true.
        toWire: (row): JobChange => ({
          ...row,
          before: JSON.parse(row.before),
          after: JSON.parse(row.after),
          hasNewPassword: row.hasNewPassword === 1,
        }),
      }),
  },
  'POST /tenantSetup/getJobErrors': {
    access: READ,
    body: { id, ...pageQuery },
    answer: ({ db, user, body }) =>
      selectPage<Omit<JobError, 'reasons'> & { reasons: string }>(db, body, {
        sql: `SELECT job_id || row_number AS id, row_number AS rowNumber, reasons, record
              FROM user_import_error WHERE job_id = ?`,
        values: [requireJob(db, user, body.id).id],
        sorts: { rowNumber: 'rowNumber' },
        toWire: (row) => ({ ...row, reasons: JSON.parse(row.reasons) }),
      }),
  },
})

/** Asks about what can't be taken back before any account is made. */
async function importAccounts(
  call: Call & { user: User; file: ReceivedFile; body: Read<typeof ofUsers> },
  type: UserType,
): Promise<string> {
  const { leavesOut, sharesPasswords, renaming, activating } = call.body
  const { rows, unknown } = await readUsers(await readCsv(call))
  // Each refusal ends the request at the first open question, and the client sends the file again
  // with one more answer. A file with an unknown column and shared passwords is refused for the
  // column first, and for the passwords once leavesOut is true. Nothing has been started by then,
  // so repeating is harmless.
  if (!leavesOut && unknown.length > 0) throw refusal(409, SETUP_REFUSALS.unknownColumns).with({ columns: unknown })
  const { otherPeople, inactivePeople, sharingRows } = await findDoubts(call.db, type, rows)
  if (!renaming && otherPeople.length > 0) throw refusal(409, SETUP_REFUSALS.otherPeople).with({ people: otherPeople })
  if (!activating && inactivePeople.length > 0)
    throw refusal(409, SETUP_REFUSALS.inactivePeople).with({ people: inactivePeople })
  if (!sharesPasswords && sharingRows > 0)
    throw refusal(409, SETUP_REFUSALS.sharedPasswords).with({ count: sharingRows })
  // The two row sets go along because importUsers has to decide row by row, whereas the other two
  // answers matter only for getting this far.
  return startImport(call, JOB_TYPE_IDS[type], (job, file) => importUsers(job, type, file, { renaming, activating }))
}

/** The file holds passwords, so the job has it in memory only: after a restart it can't go on, and fails. */
async function startImport(
  call: Call & { user: User; file: ReceivedFile },
  typeId: string,
  run: (job: JobCall<null>, file: CsvFile) => Promise<void>,
): Promise<string> {
  const { db, jobs, user, file } = call
  const sheet = await readCsv(call)
  // The run function closes over the file's contents, and the job's stored input is null.
  const kind = { name: IMPORT_JOB, run: (job: JobCall<null>) => run(job, sheet) }
  // The job and its user_import row are made in one step, as the row gives the job its type.
  // deleteUser also recognises imports by this table when it passes a leaver's jobs on. The file
  // is read beforehand because this callback is synchronous.
  return db.together(() => {
    const jobId = jobs.start(kind, { ownerId: user.id, input: null, fileName: file.name })
    db.run('INSERT INTO user_import (job_id, type_id) VALUES (?, ?)', jobId, typeId)
    return jobId
  })
}

async function readCsv({ file, headers }: Call & { file: ReceivedFile }): Promise<CsvFile> {
  return { bytes: await readFile(file.path), language: languageOf(headers) }
}

function requireJob(db: Store, user: User, jobId: string): ListedJob {
  // A job outside the user's list gives undefined, just like an id that doesn't exist, so callers
  // can't tell the two apart.
  return found(listJobs(db, user).find((job) => job.id === jobId))
}

function passing(jobs: ListedJob[], { statusId, typeId, userId, userName = '', startTime, endTime }: JobFilter) {
  // An exact userId wins over userName, which is then ignored. Without either, the name to match
  // is empty.
  const ofStaff = userId ? jobs.filter((job) => job.userId === userId) : matching(jobs, userName, (job) => job.username)
  // Filters left out let everything through, and both time limits are inclusive: from 100 to 200
  // keeps jobs started at 100 and at 200 but drops one at 201.
  return ofStaff.filter(
    (job) =>
      (!statusId || job.statusId === statusId) &&
      (!typeId || job.typeId === typeId) &&
      job.startTime >= (startTime ?? 0) &&
      job.startTime <= (endTime ?? Number.POSITIVE_INFINITY),
  )
}
