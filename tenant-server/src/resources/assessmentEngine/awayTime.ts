import type { IncomingHttpHeaders } from 'node:http'
import { REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { Store } from '../../store/Store.ts'
import { MINUTE } from './clock.ts'

export interface Pressed {
  db: Store
  now: number
  headers: IncomingHttpHeaders
}

/** A page tries no longer than this. */
const LONGEST_WAY = 2 * MINUTE

/** So exact is the time away; each write wakes the disk. */
const PULSE = 5000

/** Keeps in mind that the school runs. What comes between the last of these and the next start is time away. */
export function notePulse(db: Store, now: number): void {
  const sql = `INSERT INTO school_pulse (id, beaten_at) VALUES (1, ?) ON CONFLICT DO UPDATE SET beaten_at = excluded.beaten_at
    WHERE abs(excluded.beaten_at - beaten_at) >= ?`
  db.run(sql, now, PULSE)
}

/**
 * Tells at each call whether time has leapt since the one before: the machine has slept or answered nobody, or its clock was
 * set. Only Linux has a second clock that sleeps, too.
 */
export function leapWatch(now: () => number): () => boolean {
  let latest = now()
  return () => {
    const before = latest
    latest = now()
    return Math.abs(latest - before) > PULSE
  }
}

/**
 * While the school was away nobody could hand in, so clocks that ran then go on where they stood. That time is negative when
 * the machine's clock was put back.
 */
export function giveBackAwayTime(db: Store, now: number): void {
  const last = db.value<number>('SELECT beaten_at FROM school_pulse') ?? now
  const away = now - last
  db.together(() => {
    db.run("UPDATE delivery SET deadline = deadline + ? WHERE status = 'STARTED' AND deadline > ?", away, last)
    db.run(
      `UPDATE student_delivery SET started_at = started_at + ? WHERE status = 'STARTED' AND started_at + ? *
         (SELECT settings ->> 'allottedTime' FROM delivery WHERE token = delivery_token AND kind <> 'LIVE') > ?`,
      ...[away, MINUTE, last],
    )
    notePulse(db, now)
    db.run('UPDATE school_pulse SET back_at = ?', now)
  })
}

/** When somebody has wished what arrives only now: their network may have been gone, or the school. */
export function wishedAt({ now, headers = {} }: Partial<Pick<Pressed, 'headers'>> & Pick<Pressed, 'now'>): number {
  const age = Number(headers[REQUEST_HEADERS.age.toLowerCase()]) || 0
  return now - Math.min(Math.max(age, 0), LONGEST_WAY)
}

/** The same for what halts a clock, to which the time in which the school was away has been given back already. */
export function pressedAt({ db, now, headers }: Pressed): number {
  const backAt = db.value<number>('SELECT back_at FROM school_pulse') ?? 0
  return Math.min(now, Math.max(wishedAt({ now, headers }), backAt))
}
