import { Refusal, refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { Turns } from '../../work/Turns.ts'
import type { JobCall } from '../jobs/JobKind.ts'
import { importFault, type SheetRow } from './readSheet.ts'

/** All imports together hash two passwords at a time, so that a sign-in never waits behind more than one. */
const AT_ONCE = 2
const turns = new Turns(AT_ONCE)
const LONGEST_RECORD = 500

export interface RowImport<Column extends string> {
  rows: SheetRow<Column>[]
  /** Stores a row, or turns it down by a refusal. */
  take: (row: SheetRow<Column>) => Promise<'added' | 'changed' | 'unchanged'>
  /** What may be kept of a row that has failed. */
  describe: (row: SheetRow<Column>) => string
  /** Ends the whole import by a refusal. */
  check?: () => void
}

/** Takes the rows of a file, each for itself, and notes how each has ended. */
export async function runImport<Column extends string>(job: JobCall<null>, work: RowImport<Column>): Promise<void> {
  const { db, id, signal } = job
  const waiting = work.rows.values()
  let hasErrors = false
  const takeRows = async () => {
    for (const row of waiting) {
      await letOthersPass()
      signal.throwIfAborted()
      work.check?.()
      try {
        if (row.isMisaligned) throw refusal(400, importFault('cells'))
        const count = await turns.take(() => work.take(row))
        db.run(`UPDATE user_import SET ${count} = ${count} + 1 WHERE job_id = ?`, id)
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        hasErrors = true
        noteFailedRow(db, id, row.number, error.keys, work.describe(row))
      }
    }
  }
  const ends = await Promise.allSettled(Array.from({ length: AT_ONCE }, takeRows))
  for (const end of ends) if (end.status === 'rejected') throw end.reason
  job.finish(() => ({ status: hasErrors ? 'completed_with_errors' : 'completed' }))
}

export function noteFailedRow(db: Store, jobId: string, number: number, reasons: string[], record: string): void {
  db.run(
    'INSERT INTO user_import_error (job_id, row_number, reasons, record) VALUES (?, ?, ?, ?)',
    ...[jobId, number, JSON.stringify(reasons), record.slice(0, LONGEST_RECORD)],
  )
}

/** Y or N; nothing for an empty cell. */
export function readFlag(cell: string | undefined): boolean | undefined {
  if (cell === undefined) return undefined
  if (!/^[yn]$/i.test(cell)) throw refusal(400, importFault('flag'))
  return cell.toUpperCase() === 'Y'
}
