/** Bytes that an assessment takes from all: what everybody shares, and beyond it only small parts of each one's own. */
export interface Room {
  shared: number
  own: number
  whole: number
}

/** Bytes of one member. Nobody draws as much, but a guest could fill the school's disk. */
const MOST_OF_MEMBER = 60_000_000
/** Bytes that everybody may send while twice the whole isn't used up. A usual sketch has a tenth. */
const LEAST_OF_MEMBER = 100_000
/** Bytes that are always taken: a choice or a few words. */
const TINY = 1000

/**
 * Whether a member may have sent so many bytes, beside those of the others. A guest who has joined under a hundred names
 * leaves the others theirs, and one who goes on under thousands doesn't fill the school's disk.
 */
export function hasRoomFor(bytes: number, others: number, { shared, own, whole }: Room): boolean {
  if (bytes <= TINY) return true
  if (bytes <= LEAST_OF_MEMBER) return bytes + others <= 2 * whole
  return bytes <= MOST_OF_MEMBER && bytes + others <= (bytes > own ? shared : whole)
}
