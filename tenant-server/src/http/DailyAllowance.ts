import type { User } from '../auth/users.ts'
import type { Store } from '../store/Store.ts'
import { refusal } from './refusal.ts'

/** In bytes: ten films at their largest, and too little to fill a school's disk before somebody notices. */
const MOST_BYTES = 1024 ** 3
/** What a file counts at least: also an empty one takes its place on the disk, which has only so many. */
const SMALLEST_FILE = 32 * 1024
/** Posts and comments: one a minute from morning to evening. With more, nobody would find what the others write. */
const MOST_MESSAGES = 500

export const TOO_MUCH_SENT = 'error.too.much.sent'
const tooMuch = () => refusal(403, TOO_MUCH_SENT)

/** What each student has sent today, so that none fills the disk, on which everybody's work is saved. */
export class DailyAllowance {
  private readonly days = new Map<string, { date: string; sent: number }>()
  private readonly most: number

  constructor(most = MOST_BYTES) {
    this.most = most
  }

  spend(userId: string, amount: number, now: number): void {
    if (!this.has(userId, amount, now)) throw tooMuch()
    this.count(userId, amount, now)
  }

  /** Whether so much is left of the day's. */
  has(userId: string, amount: number, now: number): boolean {
    return this.dayOf(userId, now).sent + amount <= this.most
  }

  /** For what is written already. The next request is refused when it was too much. */
  count(userId: string, amount: number, now: number): void {
    const day = this.dayOf(userId, now)
    this.days.set(userId, { ...day, sent: day.sent + amount })
  }

  private dayOf(userId: string, now: number) {
    // Whoever is told to send the rest tomorrow may do so from the morning on.
    const date = new Date(now).toDateString()
    const known = this.days.get(userId)
    return known?.date === date ? known : { date, sent: 0 }
  }
}

interface Allowances {
  /** What lies in the store. */
  work: DailyAllowance
  /** Of its own: who has sent many films can still write. */
  files: DailyAllowance
  /** What is drawn of their pictures for pages. Of its own, too: who has sent many films still has their photos seen. */
  drawn: DailyAllowance
  /** Posts and comments in the feeds that others read. */
  messages: DailyAllowance
  /** The answers that are kept for guests and strangers. They come under any number of names, and so share it. */
  answers: DailyAllowance
}

interface Spender {
  db: Store
  user: Pick<User, 'id' | 'type'> | null | undefined
  now: number
}

const allowances = new WeakMap<Store, Allowances>()

export function allowancesOf(db: Store): Allowances {
  const known = allowances.get(db) ?? {
    work: new DailyAllowance(),
    files: new DailyAllowance(),
    drawn: new DailyAllowance(),
    messages: new DailyAllowance(MOST_MESSAGES),
    answers: new DailyAllowance(),
  }
  allowances.set(db, known)
  return known
}

/** Asked where a short request of a student has the school write much, such as a copy. */
export function spendOnWork({ db, user, now }: Spender, bytes: number): void {
  if (user?.type === 'STUDENT') allowancesOf(db).work.spend(user.id, bytes, now)
}

/**
 * Counts an answer of so many bytes, and tells whether it may be kept for its asker: a short request may have a long one, also
 * where students who have used up the day go on.
 */
export function mayKeep({ db, user, now }: Spender, bytes: number): boolean {
  if (user && user.type !== 'STUDENT') return true
  const { work, answers } = allowancesOf(db)
  const [allowance, name] = user ? [work, user.id] : [answers, '']
  const hasRoom = allowance.has(name, 0, now)
  allowance.count(name, bytes, now)
  return hasRoom
}

/** For what a request has had the school write already. */
export function countWork({ db, user, now }: Spender, bytes: number): void {
  if (user?.type === 'STUDENT') allowancesOf(db).work.count(user.id, bytes, now)
}

export function spendOnFiles({ db, user, now }: Spender, bytes: number): void {
  if (user?.type === 'STUDENT') allowancesOf(db).files.spend(user.id, Math.max(bytes, SMALLEST_FILE), now)
}

/** Asked last, as what is refused for another reason doesn't count. */
export function spendMessage({ db, user, now }: Spender): void {
  if (user?.type === 'STUDENT') allowancesOf(db).messages.spend(user.id, 1, now)
}

/** The school's data for a request of so many bytes. A student who has used up the day can still read. */
export function storeFor({ db, user, now }: Spender, bytes: number): Store {
  const { work } = allowancesOf(db)
  if (user?.type !== 'STUDENT') return db
  if (work.has(user.id, bytes, now)) {
    work.count(user.id, bytes, now)
    return db
  }
  const readable = db.forReading(tooMuch)
  allowances.set(readable, allowancesOf(db))
  return readable
}
