/**
 * A number from 1 on that isn't taken, mostly the next one. There may be thousands: one by one, finding it would take as
 * many steps.
 */
export function findFreeNumber(isTaken: (number: number) => boolean): number {
  let [taken, free] = [0, 1]
  while (isTaken(free)) [taken, free] = [free, free * 2]
  while (free - taken > 1) {
    const middle = Math.floor((taken + free) / 2)
    if (isTaken(middle)) taken = middle
    else free = middle
  }
  return free
}
