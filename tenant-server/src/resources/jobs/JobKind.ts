import type { User } from '../../auth/users.ts'
import type { Means } from '../../http/resource.ts'
import type { StoredFile } from '../files/records.ts'

export type JobStatus = 'running' | 'completed' | 'completed_with_errors' | 'failed'

/** Why a job failed or left something out: the key of a text, and what goes with it, such as a row's number. */
export interface Reason {
  key: string
  [detail: string]: unknown
}

export interface Outcome {
  /** What its owner reads beside the status, such as the `objectId` of what it has made. */
  result?: Record<string, unknown>
  reasons?: Reason[]
  /** By default "completed", or with reasons "completed_with_errors". */
  status?: Exclude<JobStatus, 'running'>
}

/** What a job works with. Like a route's call, it names who acts and when. */
export interface JobCall<Input> extends Means {
  id: string
  /** Its owner. */
  user: User
  now: number
  input: Input
  /** Its upload, which goes when the job ends: `copyFile` keeps it. */
  file: StoredFile | undefined
  /** Tells that the server is closing. */
  signal: AbortSignal
  /** Stores what the job has made and ends it, in one transaction: after a restart nothing is made twice. */
  finish: (store: () => Outcome) => void
}

/** One kind of work. It fails by throwing a `refusal`, whose keys become its reasons. */
export interface JobKind<Input = never> {
  name: string
  run: (job: JobCall<Input>) => Promise<void>
}
