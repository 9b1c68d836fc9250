/*
 * Plays the first morning of a school with ten classes of 36 students, all behind one address.
 * Everybody keeps one browser throughout: the phones sign in, look up their class before it has
 * begun, and join once the teachers have started it. Each step lets all phones work at once and
 * compares the set of their statuses, so that a single one left out fails the test.
 */
import { expect, test } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { yearFrom } from '../../contract/classes.ts'
import { REQUEST_HEADERS } from '../../contract/paths.ts'
import { addClass } from '../resources/classes/saveClass.ts'
import { addToClass } from '../resources/classes/students.ts'
import { type Ask, PASSWORD, startTestServer, type TestServer } from '../testServer.ts'
import { hashPassword } from './passwords.ts'
import { addUser, type UserType } from './users.ts'

const CLASSES = 10
const STUDENTS = 36

/** Half of each class have an account, and the others join under their names on its list. */
async function fillSchool({ db, now, visitor }: TestServer) {
  // One cheap hash serves everybody, as a password is checked at the cost that its stored text
  // names.
  const password = await hashPassword(PASSWORD, 4)
  const add = (type: UserType, login: string, hasAccount = true) => {
    const id = generateHouseId()
    const name = { firstName: login, lastName: 'Lund' }
    addUser(db, { id, login, type, ...name, password: hasAccount ? password : null, termsAcceptedAt: now() })
    return { id, login, hasAccount, ask: visitor() }
  }
  const addSection = (_: unknown, index: number) => {
    const [code, teacher] = [`ROOM${index}`, add('STAFF', `teacher-${index}`)]
    const fields = { title: code, rosterType: { id: ROSTER_TYPES.TEACHER }, ...yearFrom(now()) }
    const classId = addClass(db, generateHouseId(), teacher.id, fields, code)
    const students = Array.from({ length: STUDENTS }, (_, seat) => add('STUDENT', `${code}-${seat}`, seat % 2 > 0))
    for (const { id } of students) addToClass(db, classId, id)
    return { code, teacher, students }
  }
  return db.together(() => Array.from({ length: CLASSES }, addSection))
}

/** As a phone does on a weak network. */
async function askTwice(ask: Ask, ...[request, body]: Parameters<Ask>): Promise<number> {
  const headers = { [REQUEST_HEADERS.key]: generateHouseId() }
  // Both carry the same key and are under way together. The status of the second is the one that
  // counts.
  const [, { status }] = await Promise.all([ask(request, body, headers), ask(request, body, headers)])
  return status
}

test('a whole school behind one address gets into its first lessons, however early and often it has tried', async () => {
  const sections = await fillSchool(await startTestServer())
  const phones = sections.flatMap(({ code, students }) => students.map((student) => ({ ...student, code })))
  const ofAll = async (work: (phone: (typeof phones)[number], index: number) => Promise<number>) =>
    new Set(await Promise.all(phones.map(work)))
  const signIn = async ({ ask, login }: Pick<(typeof phones)[number], 'ask' | 'login'>, password = PASSWORD) =>
    (await ask('POST /login/submit', { userId: login, password })).status
  const lookUp = ({ ask, code }: (typeof phones)[number]) =>
    askTwice(ask, 'POST /classroom/session/fetchRoster', { sessionCode: code })

  const signedIn = await ofAll(async (phone, index) => {
    // Of these 72 slips, 36 are forgiven by the right password that follows. The others come from
    // students without an account and stay counted.
    if (index % 5 === 0) await signIn(phone, 'marbel42')
    return phone.hasAccount ? signIn(phone) : 200
  })
  expect(signedIn).toEqual(new Set([200]))
  const early = await ofAll(async (phone, index) => {
    // Students without an account send 563 lookups, each twice: 1126 requests, more than the 1000
    // failures that are free for an address. But they hold only ten different codes, and the same
    // wrong code again isn't counted.
    for (let tries = index < 2 ? 25 : phone.hasAccount ? 0 : 2; tries > 0; tries--) await lookUp(phone)
    return lookUp(phone)
  })
  // Too many tries would give 403 as well, so only the joins below show that nobody was stopped.
  expect(early).toEqual(new Set([403]))

  for (const { teacher, code } of sections) {
    await signIn(teacher)
    await teacher.ask('POST /session/start', { sessionCode: code })
  }
  const joined = await ofAll(({ ask, code, id, login }) => {
    const joining = { sessionCode: code, userName: login, sourceSystemUserId: id }
    return askTwice(ask, 'POST /classroom/session/join', joining)
  })
  expect(joined).toEqual(new Set([200]))
}, 300_000)
