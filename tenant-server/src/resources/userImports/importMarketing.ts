/*
 * Hands the rows of a marketing list to `runImport`, which counts each row that `take` settles and
 * notes each that it refuses.
 */
import { MARKETING_COLUMNS } from '#accounts/setup/imports/userTemplate.ts'
import { setEmailOptIn } from '../../auth/users.ts'
import type { CsvFile } from '../../csv/decodeCsv.ts'
import { refusal } from '../../http/refusal.ts'
import type { JobCall } from '../jobs/JobKind.ts'
import { importFault } from './readSheet.ts'
import { readSheetAside } from './readSheetAside.ts'
import { readFlag, runImport } from './runImport.ts'

/** Sets who of the staff gets mails with tips, as a list said on its day. */
export async function importMarketing(job: JobCall<null>, file: CsvFile, listedAt: number): Promise<void> {
  const { db } = job
  return runImport(job, {
    rows: (await readSheetAside(file, MARKETING_COLUMNS, ['optIn'], 'marketingHeader')).rows,
    describe: ({ cells }) => `${cells.email ?? ''}, ${cells.optIn ?? ''}`,
    take: async ({ cells: { email = '', optIn = '' } }) => {
      // A missing cell arrives as '' and not as undefined, so `readFlag` refuses it: the row fails
      // instead of opting somebody out.
      const isWanted = readFlag(optIn) === true
      const staff = db.values<string>("SELECT id FROM account WHERE type = 'STAFF' AND email = ?", email)
      if (staff.length === 0) throw refusal(400, importFault('unknownEmail'))
      // Several accounts may share an address. The row fails only if none of them takes the
      // setting.
      const taken = staff.filter((id) => setEmailOptIn(db, id, isWanted, listedAt))
      if (taken.length === 0) throw refusal(409, importFault('laterChoice'))
      return 'changed'
    },
  })
}
