import type { User } from '../auth/users.ts'
import type { Store } from '../store/Store.ts'
import { refusal } from './refusal.ts'

const DAY = 24 * 60 * 60_000
/** In bytes: ten films at their largest, and too little to fill a school's disk before somebody notices. */
const MOST_IN_A_DAY = 1024 ** 3

/** What each student has sent since their day began, so that none fills the disk, on which everybody's work is saved. */
export class DailyAllowance {
  private readonly days = new Map<string, { since: number; bytes: number }>()

  spend(userId: string, bytes: number, now: number): void {
    if (bytes > 0 && this.dayOf(userId, now).bytes + bytes > MOST_IN_A_DAY) throw refusal(403, 'error.too.much.sent')
    this.count(userId, bytes, now)
  }

  /** For what is written already. The next request is refused when it was too much. */
  count(userId: string, bytes: number, now: number): void {
    const day = this.dayOf(userId, now)
    this.days.set(userId, { ...day, bytes: day.bytes + bytes })
  }

  private dayOf(userId: string, now: number) {
    const known = this.days.get(userId)
    return known && now - known.since < DAY ? known : { since: now, bytes: 0 }
  }
}

const work = new WeakMap<Store, DailyAllowance>()

/** For all but uploads: who has sent many films can still write. */
export function workAllowance(db: Store): DailyAllowance {
  const known = work.get(db) ?? new DailyAllowance()
  work.set(db, known)
  return known
}

/** Asked where a short request of a student has the school write much, such as a copy. */
export function spendOnWork(
  { db, user, now }: { db: Store; user: Pick<User, 'id' | 'type'>; now: number },
  bytes: number,
): void {
  if (user.type === 'STUDENT') workAllowance(db).spend(user.id, bytes, now)
}
