import { refusal } from './refusal.ts'

const DAY = 24 * 60 * 60_000
/** In bytes: ten films at their largest, and too little to fill a school's disk before somebody notices. */
const MOST_IN_A_DAY = 1024 ** 3

/** What each student has sent since their day began, so that none fills the disk, on which everybody's work is saved. */
export class DailyAllowance {
  private readonly days = new Map<string, { since: number; bytes: number }>()

  spend(userId: string, bytes: number, now: number): void {
    const known = this.days.get(userId)
    const day = known && now - known.since < DAY ? known : { since: now, bytes: 0 }
    if (day.bytes + bytes > MOST_IN_A_DAY) throw refusal(403, 'error.too.much.sent')
    this.days.set(userId, { ...day, bytes: day.bytes + bytes })
  }
}
