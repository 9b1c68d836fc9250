/** How far the school's clock is ahead of this device's, as far as we know. */
let lead = 0

/**
 * The moment at the school. Clocks of devices may be hours or years off, so whatever is compared with times that the school
 * has stored, and every "today", goes by this one. How long something takes, a page may measure by itself.
 */
export function schoolNow(): number {
  return Date.now() + lead
}

/**
 * Hears the school's time in an answer, and when that was asked for and has come by this device's clock. In between lies
 * how long the ways took, so what fits in there is kept: a right clock stays right on a slow line.
 */
export function noteSchoolTime(time: number, askedAt: number, now = Date.now()): void {
  if (time > 0) lead = Math.min(Math.max(lead, time - now), time - askedAt)
}
