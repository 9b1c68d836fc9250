import { USER_COLUMNS } from '#accounts/setup/imports/userTemplate.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { foldLogin } from '../../auth/foldLogin.ts'
import { checkPassword } from '../../auth/passwords.ts'
import { storedPassword } from '../../auth/setPassword.ts'
import { findUserByLogin, type UserType } from '../../auth/users.ts'
import type { CsvFile } from '../../csv/decodeCsv.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { JobCall } from '../jobs/JobKind.ts'
import { requireManager, saveUser } from '../users/saveUser.ts'
import { LONGEST_ENTRY } from '../users/users.ts'
import { importFault, readSheet, type SheetRow } from './readSheet.ts'
import { readFlag, runImport } from './runImport.ts'

type Column = keyof typeof USER_COLUMNS

const readUsers = (file: CsvFile) => readSheet(file, USER_COLUMNS, ['userName', 'email'])

/** The titles of columns that an import leaves out. A file that can't be imported has none: its job says why. */
export function findUnknownColumns(file: CsvFile): string[] {
  try {
    return readUsers(file).unknown
  } catch (error) {
    if (error instanceof Refusal) return []
    throw error
  }
}

/** Adds the accounts of a file, and changes those whose user names are known. An empty cell changes nothing. */
export function importUsers(job: JobCall<null>, type: UserType, file: CsvFile): Promise<void> {
  const seen = new Set<string>()
  return runImport<Column>(job, {
    rows: readUsers(file).rows,
    check: () => requireManager(job),
    describe: withoutPassword,
    take: async (cells) => {
      const { firstName, lastName, userName, email: emailAddress } = cells
      if (Object.values(cells).some((cell) => cell.length > LONGEST_ENTRY)) throw refusal(400, importFault('tooLong'))
      const flags = { userStatus: readFlag(cells.active), externallyAuthorized: readFlag(cells.external) }
      const login = userName ?? (type === 'STUDENT' ? emailAddress : undefined) ?? ''
      // Else the second of two children with one address would take the first one's place.
      const folded = foldLogin(login)
      if (login && seen.has(folded)) throw refusal(409, importFault('twice'))
      seen.add(folded)
      const namesake = findUserByLogin(job.db, login)
      const id = namesake?.type === type ? namesake.id : undefined
      const password = id && (await isPresentPassword(job, id, cells.password)) ? undefined : cells.password
      const details = { firstName, lastName, userName, emailAddress, password, confirmPassword: password }
      await saveUser(job, type, { id, ...details, ...flags })
      return id ? 'changed' : 'added'
    },
  })
}

/** The same file a second time signs nobody out. */
async function isPresentPassword({ db, settings }: JobCall<null>, id: string, password?: string): Promise<boolean> {
  const stored = storedPassword(db, id)
  return Boolean(password && stored && (await checkPassword(password, stored, settings.passwordCost)))
}

/** With a cell too few or too many, the password stands in another column: whatever could be one is left out. */
function withoutPassword({ cells, isMisaligned }: SheetRow<Column>): string {
  const isFlag = (cell = 'Y') => /^(y|n|y\/n)$/i.test(cell)
  const mayBeShifted = isMisaligned || !isFlag(cells.active) || !isFlag(cells.external) || isFlag(cells.password ?? '')
  const show = (column: Column, cell = '') => {
    if (column === 'password') return ''
    if (column === 'active' || column === 'external') return /^(y|n|y\/n|yes|no|true|false)$/i.test(cell) ? cell : ''
    const isSuspect = mayBeShifted || (column === 'email' && !cell.includes('@'))
    return isSuspect && isGoodPassword(cell) ? '' : cell
  }
  return (Object.keys(USER_COLUMNS) as Column[]).map((column) => show(column, cells[column])).join(', ')
}
