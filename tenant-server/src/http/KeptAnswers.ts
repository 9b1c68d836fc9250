import { createHash } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import type { Vault } from '../secrets/Vault.ts'
import type { Store } from '../store/Store.ts'
import { passOnce } from '../work/learnersTurn.ts'
import { Turns } from '../work/Turns.ts'
import { Answer, type Envelope, envelope } from './envelope.ts'
import { FileAnswer } from './FileAnswer.ts'
import { LongJson } from './LongJson.ts'
import { Refusal } from './refusal.ts'

const DAY = 24 * 60 * 60_000
const AT_ONCE = 500
/** In bytes: more than a post or an invitation needs. */
const ROOM = 64 * 1024

interface Repeatable {
  /** All that tells this request from any other: its key, who sends it, and where to. */
  request: readonly string[]
  now: number
  answer: () => unknown
  /** Holds the work back until its sender's turn. Who asks again meanwhile takes none. */
  inTurn?: <Result>(work: () => Promise<Result>) => Promise<Result>
  /** Its cookies leave with an answer, and again when that comes from here. */
  response: Pick<ServerResponse, 'getHeader' | 'setHeader'>
}

interface Kept {
  result: Envelope
  cookies?: ReturnType<ServerResponse['getHeader']>
}

const COOKIES = 'Set-Cookie'

/** Lets a request count once, however often it comes: the second time it gets what the first was answered. */
export class KeptAnswers {
  private readonly running = new Map<string, Promise<Envelope | FileAnswer | undefined>>()
  /** One after the other, and others come in between: a whole class may have sent its drawings in the same second. */
  private readonly lastSteps = new Turns(1)
  private readonly db: Store
  private readonly vault: Vault

  constructor({ db, vault }: { db: Store; vault: Vault }) {
    this.db = db
    this.vault = vault
  }

  /**
   * Refusals aren't kept, nor is what has changed nothing: both may come out differently the next time. But who asks again
   * while the first is still at work gets what that finds, as long work would else begin anew for each.
   */
  async answerOnce(asked: Repeatable): Promise<Envelope | FileAnswer> {
    const request = createHash('sha256').update(JSON.stringify(asked.request)).digest('base64url')
    let found: Envelope | FileAnswer | undefined
    while (this.running.has(request)) found = await this.running.get(request)
    const kept = this.db.one<{ answer: string | Buffer }>('SELECT answer FROM kept_answer WHERE request = ?', request)
    if (kept) {
      const { result, cookies }: Kept = JSON.parse(this.vault.unseal(kept.answer))
      if (cookies) asked.response.setHeader(COOKIES, cookies)
      return result
    }
    // A file is a stream, which only one can read.
    if (found && !(found instanceof FileAnswer)) return found

    const start = () => this.carryOut(request, asked)
    const work = asked.inTurn ? asked.inTurn(start) : start()
    const end = work.catch(() => undefined).finally(() => this.running.delete(request))
    this.running.set(request, end)
    return work
  }

  /**
   * What a row does at once, or as its last step, is stored together with its answer: a crash between them would have it
   * done again.
   */
  private async carryOut(request: string, { now, answer, response }: Repeatable): Promise<Envelope | FileAnswer> {
    const before = this.db.changes
    const finish = (data: unknown) => {
      const result = toEnvelope(data)
      if (this.db.changes === before || result instanceof FileAnswer) return result
      // A stranger may have signed in as a teacher.
      if (!this.db.hasRoom) return result
      const kept = LongJson.stringify({ result, cookies: response.getHeader(COOKIES) })
      if (kept.parts.length > 0) return result
      const sealed = this.vault.sealToBytes(kept.text)
      this.db.run('INSERT INTO kept_answer (request, answer, kept_at) VALUES (?, ?, ?)', request, sealed, now)
      return result
    }
    const { data, refused } = this.db.together(() => {
      try {
        const data = answer()
        return { data: data instanceof Promise ? data : finish(data) }
      } catch (error) {
        // A refusal may leave something behind on purpose, such as a session that can only accept the terms.
        if (error instanceof Refusal) return { refused: error }
        throw error
      }
    })
    if (refused) throw refused
    if (!(data instanceof Promise)) return data!
    const last = await data
    const store = async () => {
      const result = this.db.together(() => finish(last))
      // A large answer, too, is sent only after others have had their turn: all of them, as the next step waits for this one.
      await passOnce()
      return result
    }
    // What has changed something already is noted at once.
    return typeof last === 'function' ? this.lastSteps.take(store) : store()
  }
}

/**
 * Forgets the answers of yesterday, a few at a time, so that nobody waits for it. Those from before the clock was put back
 * would keep all others.
 */
export async function sweepAnswers(db: Store, now: number): Promise<void> {
  const oldest = 'SELECT id FROM kept_answer ORDER BY id LIMIT ?'
  const sql = `DELETE FROM kept_answer WHERE kept_at NOT BETWEEN ? AND ? AND id IN (${oldest})`
  while (db.run(sql, now - DAY, now + DAY, AT_ONCE) === AT_ONCE) await passOnce()
}

/**
 * Fails while the disk is full. Ask it before what can't be taken back, such as a mail: whoever hears only then that there is
 * no room does it again.
 */
export function requireRoom({ db, now }: { db: Store; now: number }): void {
  const sql = "INSERT OR REPLACE INTO kept_answer (request, answer, kept_at) VALUES ('room', zeroblob(?), ?)"
  db.run(sql, ROOM, now)
}

/** Takes a row's last step, if it has left one. */
export function toEnvelope(data: unknown): Envelope | FileAnswer {
  if (data instanceof FileAnswer) return data
  if (typeof data === 'function') return toEnvelope(data())
  return data instanceof Answer ? data.envelope : envelope(data)
}
