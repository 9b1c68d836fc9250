import { statfsSync } from 'node:fs'
import { workingFor } from '../work/workingFor.ts'

/**
 * Bytes: enough for teachers to work on until somebody has made room. Many an old computer is nearly full all year, and its
 * classes work, too.
 */
const OF_STAFF = 200_000_000

/**
 * The disk on which a school's data lie. Its last room is the staff's: for learners and strangers it is full before it is, so
 * that nothing they send keeps a teacher from working.
 */
export class Disk {
  private readonly readFree: () => number

  /** Gives the bytes that are free. */
  constructor(readFree: () => number) {
    this.readFree = readFree
  }

  /** For whoever is being worked for. What the school does by itself has all the room. */
  isFull(person = workingFor.getStore()): boolean {
    return person?.isStaff === false && this.readFree() < OF_STAFF
  }

  /** Fails as a full disk does. */
  requireRoom(person = workingFor.getStore()): void {
    if (!this.isFull(person)) return
    const text = `The disk is nearly full: its last ${OF_STAFF / 1_000_000} MB are kept for the staff`
    throw Object.assign(new Error(text), { code: 'ENOSPC' })
  }
}

export function freeSpaceIn(folder: string): number {
  try {
    const { blocks, bavail, bsize } = statfsSync(folder)
    if (blocks > 0) return bavail * bsize
  } catch {
    // Some network drives don't tell.
  }
  return Infinity
}
