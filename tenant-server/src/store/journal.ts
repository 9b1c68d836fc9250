import { stat } from 'node:fs/promises'
import Database from 'better-sqlite3'
import { inWorker } from '../work/inWorker.ts'

/** So many bytes may wait in the journal before they are moved. */
const SHORT = 4_000_000

/**
 * Moves what waits in the journal of a store into its file, in another thread: in the server's own, whoever makes the
 * journal too long would have everybody wait for the disk. Call the answer now and then.
 */
export function journalMover(file: string | undefined): () => Promise<void> {
  let moved = 0
  return async () => {
    const journal = file && (await stat(`${file}-wal`).catch(() => undefined))
    // It is cut short only by the next change.
    if (!journal || journal.size <= SHORT || journal.mtimeMs === moved) return
    moved = journal.mtimeMs
    await inWorker('moveJournal', file)
  }
}

/** The worker's part. */
export function moveJournal(file: string): void {
  const database = new Database(file, { fileMustExist: true })
  try {
    database.pragma('wal_checkpoint(PASSIVE)')
  } finally {
    database.close()
  }
}
