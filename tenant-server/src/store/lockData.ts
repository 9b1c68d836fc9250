import { join } from 'node:path'
import Database from 'better-sqlite3'

/** Left to the garbage collector, a lock would end with it. */
const held: Database.Database[] = []

/** Keeps other servers off a school's data for as long as this program lives: the system lifts the lock when it dies. */
export function lockData(folder: string): void {
  const lock = new Database(join(folder, 'in-use.lock'), { timeout: 0 })
  try {
    lock.exec('BEGIN EXCLUSIVE')
  } catch (error) {
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error
    throw new Error(`Another server uses the data in ${folder}. End it first, or name another folder with --data.`)
  }
  held.push(lock)
}
