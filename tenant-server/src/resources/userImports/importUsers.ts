import { isDeepStrictEqual } from 'node:util'
import { isSample, USER_COLUMNS } from '#accounts/setup/imports/userTemplate.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { fullNameKey, namesAnother } from '#foundation/users/samePerson.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { ListedPerson, OtherPerson, UserRecord } from '../../../contract/setup.ts'
import { foldLogin } from '../../auth/foldLogin.ts'
import { checkPassword } from '../../auth/passwords.ts'
import { noteStartPassword, storedPassword, takesStartPassword } from '../../auth/setPassword.ts'
import { findUser, findUserByLogin, type User, type UserType } from '../../auth/users.ts'
import type { CsvFile } from '../../csv/decodeCsv.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import type { JobCall } from '../jobs/JobKind.ts'
import { requireUserRecord } from '../users/records.ts'
import { requireManager, saveUser } from '../users/saveUser.ts'
import { LONGEST_ENTRY } from '../users/users.ts'
import { importFault, type Sheet, type SheetRow } from './readSheet.ts'
import { readSheetAside } from './readSheetAside.ts'
import { readFlag, runImport } from './runImport.ts'

type Column = keyof typeof USER_COLUMNS
type Cells = SheetRow<Column>['cells']

const KEYS = ['userName', 'email'] as const
const ROWS_AT_ONCE = 200

/** A file that can't be imported has no rows here: its job says why. */
export async function readUsers(file: CsvFile): Promise<Sheet<Column>> {
  try {
    return await readSheetAside(file, USER_COLUMNS, KEYS)
  } catch (error) {
    if (error instanceof Refusal) return { rows: [], unknown: [] }
    throw error
  }
}

interface Doubts {
  /** Whom the list would turn into somebody else, unless they have married since. */
  otherPeople: OtherPerson[]
  inactivePeople: ListedPerson[]
  /** How many rows give somebody the password of another row. */
  sharingRows: number
}

/** What the administrator is asked about a list. */
export async function findDoubts(db: Store, type: UserType, rows: SheetRow<Column>[]): Promise<Doubts> {
  const otherPeople: OtherPerson[] = []
  const inactivePeople: ListedPerson[] = []
  const passwords: string[] = []
  const unchanged = new Set<string>()
  for (const [index, { number, cells, isMisaligned }] of rows.entries()) {
    // A long list holds up nobody's lesson.
    if (index % ROWS_AT_ONCE === 0) await letOthersPass()
    if (isMisaligned || isSample(cells)) continue
    const known = findKnown(db, type, cells, rows)
    if (cells.password && (!known || takesStartPassword(db, known.id))) passwords.push(cells.password)
    if (!known) continue
    const person = { rowNumber: number, userName: known.login, name: formatUserFullname(known) }
    const { firstName = known.firstName, lastName = known.lastName } = cells
    if (namesAnother(known, cells))
      otherPeople.push({ ...person, newName: formatUserFullname({ firstName, lastName }) })
    else unchanged.add(known.login)
    if (!known.isActive && /^y$/i.test(cells.active ?? '')) inactivePeople.push(person)
  }
  return {
    // Whoever is in the list by her own name hasn't become her brother.
    otherPeople: otherPeople.filter(({ userName }) => !unchanged.has(userName)),
    inactivePeople,
    sharingRows: countShared(passwords),
  }
}

function countShared(passwords: readonly string[]): number {
  const seen = new Set<string>()
  const shared = new Set(passwords.filter((password) => seen.size === seen.add(password).size))
  return passwords.filter((password) => shared.has(password)).length
}

/**
 * Adds the accounts of a file, and changes those whose user names are known. An empty cell changes nothing, and nobody
 * loses a password that they have chosen. Only the rows whose numbers are in `allowed` rename somebody, or make an
 * inactive account active.
 */
export async function importUsers(
  job: JobCall<null>,
  type: UserType,
  file: CsvFile,
  allowed: { renaming?: ReadonlySet<number>; activating?: ReadonlySet<number> },
): Promise<void> {
  const { db } = job
  const seen = new Set<string>()
  const { rows } = await readSheetAside(file, USER_COLUMNS, KEYS)
  return runImport<Column>(job, {
    rows,
    check: () => requireManager(job),
    describe: withoutPassword,
    take: async ({ number, cells }) => {
      if (Object.values(cells).some((cell) => cell.length > LONGEST_ENTRY)) throw refusal(400, importFault('tooLong'))
      if (isSample(cells)) throw refusal(400, importFault('sample'))
      const details = {
        firstName: cells.firstName,
        lastName: cells.lastName,
        userName: cells.userName,
        emailAddress: cells.email,
        userStatus: readFlag(cells.active),
        externallyAuthorized: readFlag(cells.external),
      }
      const known = findKnown(db, type, cells, rows)
      // The second of two children with one address would take the first one's place, also once that has a user name.
      const logins = [known?.login ?? loginOf(type, cells), cells.userName].flatMap((login) =>
        login ? foldLogin(login) : [],
      )
      if (logins.some((login) => seen.has(login))) throw refusal(409, importFault('twice'))
      if (known && namesAnother(known, cells) && !allowed.renaming?.has(number))
        throw refusal(409, importFault('otherPerson'))
      for (const login of logins) seen.add(login)
      if (known && !known.isActive && !allowed.activating?.has(number)) details.userStatus = undefined
      const password = known && (await keepsPassword(job, known.id, cells.password)) ? undefined : cells.password
      const before = known && cellsOf(requireUserRecord(db, known.id, type))
      const change = { ...details, password, confirmPassword: password }
      const id = await saveUser(job, type, { id: known?.id, ...change })
      if (password) noteStartPassword(db, id)
      if (!before) return 'added'
      const after = cellsOf(requireUserRecord(db, id, type))
      if (!password && isDeepStrictEqual(before, after)) return 'unchanged'
      db.run(
        'INSERT INTO user_import_change (job_id, row_number, before, after, has_new_password) VALUES (?, ?, ?, ?, ?)',
        ...[job.id, number, JSON.stringify(before), JSON.stringify(after), Number(Boolean(password))],
      )
      return 'changed'
    },
  })
}

/** A student without a user name signs in with the address. */
const loginOf = (type: UserType, { userName, email = '' }: Cells) => userName ?? (type === 'STUDENT' ? email : '')

function findKnown(db: Store, type: UserType, cells: Cells, rows: SheetRow<Column>[]): User | undefined {
  const named = findUserByLogin(db, loginOf(type, cells))
  const known = cells.userName
    ? (named ?? findUnnamed(db, type, cells, rows))
    : (findByAddress(db, type, cells) ?? named)
  return known?.type === type ? known : undefined
}

/**
 * The student who has signed in with the address until now, and gets the user name of this row. Of two with the same name
 * and address nobody can tell who is meant, so that a new account is made.
 */
function findUnnamed(db: Store, type: UserType, cells: Cells, rows: SheetRow<Column>[]): User | undefined {
  const [name, address] = [fullNameKey(cells), cells.email?.toLowerCase()]
  const known = address ? findUserByLogin(db, address) : undefined
  // Asked first, as a whole school may have the address of its office.
  if (!known || fullNameKey(known) !== name || findByAddress(db, type, cells)?.id !== known.id) return undefined
  const isNamesake = ({ cells: other }: SheetRow<Column>) =>
    other.email?.toLowerCase() === address && other.userName !== cells.userName && fullNameKey(other) === name
  return rows.some(isNamesake) ? undefined : known
}

/**
 * A list without user names also means the students who have one, and those whose address was corrected since the last
 * list. Only the name tells them from the rest of their family.
 */
function findByAddress(db: Store, type: UserType, cells: Cells): User | undefined {
  const name = fullNameKey(cells)
  if (type !== 'STUDENT' || !cells.email || !name) return undefined
  const family = db
    .values<string>("SELECT id FROM account WHERE type = 'STUDENT' AND email = ?", cells.email)
    .flatMap((id) => findUser(db, id) ?? [])
  const [meant, namesake] = family.filter((student) => fullNameKey(student) === name)
  return namesake ? undefined : meant
}

/** The same file a second time signs nobody out, and takes away no password that somebody has chosen. */
async function keepsPassword({ db, settings }: JobCall<null>, id: string, password?: string): Promise<boolean> {
  const stored = storedPassword(db, id)
  if (!takesStartPassword(db, id)) return true
  return Boolean(password && stored && (await checkPassword(password, stored, settings.passwordCost)))
}

/** As the columns of a file stand, but for the password. */
function cellsOf({ firstName, lastName, userName, emailAddress, userStatus, externallyAuthorized }: UserRecord) {
  const [active, external] = [userStatus, externallyAuthorized].map((flag) => (flag ? 'Y' : 'N'))
  return { firstName, lastName, userName, email: emailAddress, active, external }
}

/** With a cell too few or too many, the password stands in another column: whatever could be one is left out. */
function withoutPassword({ cells, isMisaligned }: SheetRow<Column>): string {
  const isFlag = (cell = 'Y') => /^(y|n|y\/n)$/i.test(cell)
  const mayBeShifted = isMisaligned || !isFlag(cells.active) || !isFlag(cells.external) || isFlag(cells.password ?? '')
  const show = (column: Column, cell = '') => {
    if (column === 'password') return ''
    // A word as short as "ja" is no password.
    if (column === 'active' || column === 'external') return /^(y\/n|\p{L}{1,5})$/iu.test(cell) ? cell : ''
    const isSuspect = mayBeShifted || (column === 'email' && !cell.includes('@'))
    return isSuspect && isGoodPassword(cell) ? '' : cell
  }
  return (Object.keys(USER_COLUMNS) as Column[]).map((column) => show(column, cells[column])).join(', ')
}
