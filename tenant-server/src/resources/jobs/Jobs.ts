import { setImmediate } from 'node:timers/promises'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { findUser } from '../../auth/users.ts'
import { Refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import type { Log } from '../../Log.ts'
import { isOutOfRoom } from '../../store/isOutOfRoom.ts'
import { Turns } from '../../work/Turns.ts'
import { workingFor } from '../../work/workingFor.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import { findFile } from '../files/records.ts'
import type { JobKind, Outcome } from './JobKind.ts'

/** Of one person, and of all learners together. */
const AT_ONCE = 4
/** A job that is interrupted again and again may itself be what ends the server. */
const MOST_RUNS = 3

export interface NewJob<Input> {
  ownerId: string
  /** Stored as JSON until the job ends, so no place for passwords. */
  input: Input
  file?: ReceivedFile
  /** The file's own by default. */
  fileName?: string
}

interface OpenJob {
  id: string
  kind: string
  ownerId: string
  input: string
  fileId: string | null
  runs: number
}

const OPEN = "SELECT id, kind, owner_id AS ownerId, input, file_id AS fileId, runs FROM job WHERE status = 'running'"

const failure = (...keys: string[]): Outcome => ({ status: 'failed', reasons: keys.map((key) => ({ key })) })

/** Runs a school's jobs, a few at a time, and sees to it that each of them ends. */
export class Jobs {
  private readonly means: Means
  private readonly log: Log
  private readonly now: () => number
  private readonly turns = new Turns(2 * AT_ONCE, { ofEach: AT_ONCE, ofLearners: AT_ONCE })
  private readonly closing = new AbortController()
  private readonly pending = new Map<string, Promise<void>>()

  constructor(means: Omit<Means, 'jobs'>, log: Log, now: () => number) {
    this.means = { ...means, jobs: this }
    this.log = log
    this.now = now
  }

  /** Notes a job, which runs once the request's own work is done, and gives its id. */
  start<Input>(kind: JobKind<Input>, { ownerId, input, file, fileName = file?.name ?? '' }: NewJob<Input>): string {
    const { db, files, newId } = this.means
    const id = newId()
    db.together(() =>
      db.run(
        `INSERT INTO job (id, owner_id, kind, file_name, status, input, file_id, started_at)
         VALUES (?, ?, ?, ?, 'running', ?, ?, ?)`,
        id,
        ownerId,
        kind.name,
        fileName,
        JSON.stringify(input ?? null),
        file ? files.keep(file).id : null,
        this.now(),
      ),
    )
    this.queue(id, ownerId, kind)
    return id
  }

  /** Takes up the jobs that the server's last end has interrupted, or fails them. */
  resume(kinds: readonly JobKind[]): void {
    for (const job of this.means.db.all<OpenJob>(OPEN)) {
      const kind = kinds.find(({ name }) => name === job.kind)
      if (kind && job.runs < MOST_RUNS) this.queue(job.id, job.ownerId, kind)
      else this.end(job, () => failure('error.job.interrupted'))
    }
  }

  /** Fails the jobs whose end couldn't be stored, as the disk was full: their pages would wait until the next start. */
  endLost(): void {
    const lost = this.means.db.all<OpenJob>(OPEN).filter(({ id }) => !this.pending.has(id))
    for (const job of lost) this.end(job, () => failure(MESSAGE_KEYS.noRoom))
  }

  /** Settles when no job runs or waits. */
  async whenIdle(): Promise<void> {
    while (this.pending.size > 0) await Promise.all(this.pending.values())
  }

  /** What hasn't ended stays as it is for the next start. */
  close(): void {
    this.closing.abort()
  }

  private queue<Input>(id: string, ownerId: string, kind: JobKind<Input>): void {
    // After a restart there is no request that tells for whom it works.
    const person = { name: ownerId, isStaff: findUser(this.means.db, ownerId)?.type !== 'STUDENT' }
    const done: Promise<void> = setImmediate()
      .then(() => workingFor.run(person, () => this.turns.take(() => this.run(id, kind))))
      .catch((error: unknown) => this.report(kind.name, error))
      .finally(() => this.pending.delete(id))
    this.pending.set(id, done)
  }

  private async run<Input>(id: string, kind: JobKind<Input>): Promise<void> {
    const { db } = this.means
    const { signal } = this.closing
    // Its request may have been rolled back, or its owner deleted.
    const job = signal.aborted ? undefined : db.one<OpenJob>(`${OPEN} AND id = ?`, id)
    const user = job && findUser(db, job.ownerId)
    if (!job || !user) return
    db.run('UPDATE job SET runs = runs + 1 WHERE id = ?', id)
    const file = job.fileId ? findFile(db, job.fileId) : undefined
    const finish = (store: () => Outcome) => this.end(job, store)
    try {
      await kind.run({ ...this.means, id, user, now: this.now(), input: JSON.parse(job.input), file, signal, finish })
      finish(() => ({}))
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof Refusal)) this.report(kind.name, error)
      const keys = error instanceof Refusal ? error.keys : [isOutOfRoom(error) ? MESSAGE_KEYS.noRoom : 'error.internal']
      finish(() => failure(...keys))
    }
  }

  /** Only a job's first end counts. */
  private end({ id, fileId }: OpenJob, store: () => Outcome): void {
    const { db, files } = this.means
    this.closing.signal.throwIfAborted()
    if (!db.one(`${OPEN} AND id = ?`, id)) return
    db.together(() => {
      const { result = {}, reasons = [], status = reasons.length ? 'completed_with_errors' : 'completed' } = store()
      db.run(
        'UPDATE job SET status = ?, result = ?, reasons = ?, ended_at = ?, input = NULL, file_id = NULL WHERE id = ?',
        status,
        JSON.stringify(result),
        JSON.stringify(reasons),
        this.now(),
        id,
      )
    })
    if (fileId) files.remove(fileId)
  }

  private report(kind: string, error: unknown): void {
    this.log.add({ kind: 'fault', text: `job ${kind}: ${error instanceof Error ? error.stack : error}` })
  }
}
