/*
 * Uploads lists as an administrator, lets the jobs run to their end and compares counts, failed
 * rows and accounts with what the list should have done. `startSchool` gives each of these tests a
 * server and a `run` that does the whole round. Tests of a question that comes before an import
 * call `admin` directly, since a refused upload starts no job. The tests of letters call
 * `readSheet` without a server. Row numbers are those of a spreadsheet throughout: the header is
 * row 1, and empty lines count.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { USER_COLUMNS, USER_TEMPLATE } from '#accounts/setup/imports/userTemplate.ts'
import { JOB_TYPE_IDS, type JobError, type JobRecord, SETUP_REFUSALS } from '../../../contract/setup.ts'
import { findUserByLogin, setEmailOptIn } from '../../auth/users.ts'
import type { ServerOptions } from '../../server.ts'
import { formWith, startTestServer, temporaryFolder } from '../../testServer.ts'
import { addStaff, idOf, trySignIn } from '../users/testUsers.ts'
import { readSheet } from './readSheet.ts'

/**
 * A school with its administrator signed in, and `run`, which uploads a list, waits for its job
 * and returns the job's record with its failed rows.
 */
async function startSchool(options?: ServerOptions) {
  const server = await startTestServer(options)
  const admin = await server.signIn('admin')
  const run = async (operation: string, content: Buffer | string, fields?: Record<string, string>) => {
    // Most lists here give one password to several people, which the server would ask about first.
    // `fields` comes last, so a test can add answers or take this one back.
    const agreed = { sharesPasswords: 'true', ...fields }
    const { data: id } = await admin(`POST /tenantSetup/${operation}`, formWith(content, 'list.csv', agreed))
    // The upload answers with the id of a job that may still be running. Without the wait the
    // counts would be read too early.
    await server.jobs.whenIdle()
    const errors = (await admin('POST /tenantSetup/getJobErrors', { id })).data as JobError[]
    return { ...((await admin('POST /tenantSetup/getJob', { id })).data as JobRecord), errors }
  }
  return { server, admin, run }
}

test('of thirty students two fail, the rest can sign in, and no password is kept or told', async () => {
  const folder = temporaryFolder()
  const { server, run } = await startSchool({ file: join(folder, 'school.sqlite') })
  // `index + 2` is the row in the sheet, so the pupils are pupil2 to pupil31. Row 4 has an address
  // that is none, and row 9 a password that breaks the rules: 30 rows, 2 failed, 28 added.
  const rows = Array.from({ length: 30 }, (_, index) => {
    const row = index + 2
    return [`pupil${row}`, row === 9 ? 'tulip9' : `tulips${row}x`, 'Zoë', 'Lind', row === 4 ? 'nowhere' : '', 'y'].join(
      ';',
    )
  })
  // Titles are compared without case, spaces, hyphens and underscores, so `first name` finds its
  // column as well as `User Name` does.
  const file = `\ufeffUser Name;Password;first name;Last Name;Email;Active\r\n${rows.join('\r\n')}\r\n`
  const job = await run('importStudents', file)
  expect(job).toMatchObject({ statusId: 'completed_with_errors', added: 28, changed: 0, failed: 2 })
  // A record follows the order of `USER_COLUMNS` and not that of the file, and the place of the
  // password stays empty. `nowhere` is kept, although a cell without @ in the email column is
  // suspect, because it wouldn't do as a password.
  expect(job.errors).toMatchObject([
    {
      rowNumber: 4,
      reasons: ['config.permissions.validation.emailFormat'],
      record: 'Zoë, Lind, pupil4, nowhere, , y, ',
    },
    { rowNumber: 9, reasons: ['error.password.rules.not.met'] },
  ])
  // The last pupil signs in before the second import, so that there is a session which that import
  // could end.
  const { ask } = await trySignIn(server, 'pupil31', 'tulips31x')
  await ask('POST /user/acceptTermsAndConditions')

  // Each start password equals the stored one, so `keepsPassword` leaves it alone and the 28 rows
  // count as unchanged. The session from before still answers.
  expect(await run('importStudents', file)).toMatchObject({ added: 0, changed: 0, unchanged: 28, failed: 2 })
  expect((await ask('POST /login/user')).data).toMatchObject({ firstName: 'Zoë', userType: 'STUDENT' })
  // Each password of the list begins with `tulip`, so one search through the files of the school,
  // those that the database keeps beside it included, finds any that was written down.
  const stored = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile())
  const holders = stored.filter((entry) => readFileSync(join(entry.parentPath, entry.name)).includes('tulip'))
  expect(holders).toEqual([])
  expect(JSON.stringify([job, server.told])).not.toContain('tulip')
})

test('a known user is changed where the row says something, in an older encoding too', async () => {
  const { server, admin, run } = await startSchool()
  const { id } = await addStaff(server, admin, 'noor', 'USER_READ')
  // `latin1` writes each character as one byte, which makes \x8a, \xe9 and \x92 the bytes of an
  // older Windows file. The quotes keep the comma inside the last name.
  const file = Buffer.from(
    'User Name,Last Name,Password,Active\n\nNOOR,"\x8aari\xe9, O\x92Neil",,\nteacher2,,pebble17,N\nstudent1,,,',
    'latin1',
  )
  // NOOR stands in row 3, as the empty line is row 2. Without this number her new last name would
  // be refused as another person's.
  const job = await run('importStaff', file, { renaming: '3' })
  // Row 5 names a student. `findKnown` gives back accounts of the imported type only, so the row
  // is taken for a new member of staff and fails.
  expect(job).toMatchObject({ changed: 2, errors: [{ rowNumber: 5 }] })
  expect(findUserByLogin(server.db, 'noor')).toMatchObject({ id, lastName: 'Šarié, O’Neil', isActive: true })
  // The empty cells of the row have changed neither permissions, password nor status.
  expect(findUserByLogin(server.db, 'noor')?.permissions).toContain('USER_READ')
  expect((await trySignIn(server, 'noor')).status).toBe(200)
  expect((await trySignIn(server, 'teacher2')).errorMsgKeys).toEqual(['error.login.account.inactive'])
})

// The language alone doesn't settle the encoding. With `de`, the byte \x9a is ö in Björn but š in
// Bošnjak, and `ru` still reads Müller, so a change to the guessing has to hold for all of these
// rows together.
test.each([
  ['de', 'M\xfcller', 'Müller'],
  ['de', 'M\x9fller', 'Müller'],
  ['pl', '\xa3ukasz', 'Łukasz'],
  ['ru-RU', '\xc8\xe2\xe0\xed', 'Иван'],
  ['zh-TW', '\xa4\xfd', '王'],
  ['ja', '\x83^\x83i\x83J', 'タナカ'],
  ['fr', 'Jos\x8e', 'José'],
  ['nb', 'Bj\xbfrn', 'Bjørn'],
  ['de', 'Bj\x9arn', 'Björn'],
  ['de', 'J\x8ager', 'Jäger'],
  ['de', 'Wei\xa7', 'Weiß'],
  ['fr', '\x83tienne', 'Étienne'],
  ['it', 'Nicol\x98', 'Nicolò'],
  ['en', 'No\x91l', 'Noël'],
  ['en', 'It\x91s \x82ja\x91', 'It‘s ‚ja‘'],
  ['de', 'Bo\x9anjak', 'Bošnjak'],
  ['de', 'Kr\x9ako M\xfcller', 'Krško Müller'],
  ['de', 'Kr\x9ako', 'Krško'],
  ['de', 'Kr\x9aker', 'Kröker'],
  ['en', 'Stanis\xb3aw', 'Stanisław'],
  ['de', 'MILO\x8a', 'MILOŠ'],
  ['de', 'Gr\xf6\xdfe \xe4\xf6\xfc\xdf', 'Größe äöüß'],
  ['ru', 'M\xfcller', 'Müller'],
])(
  'a file from a computer that speaks %s keeps its letters, and may begin with empty lines',
  (language, cell, name) => {
    // The empty line and the line of bare semicolons are rows 1 and 2, and the header is row 3. In
    // `readSheet` `top` is 2 then, and the first record gets 2 + 0 + 2 = 4.
    const file = { language, bytes: Buffer.from(`\r\n;;\r\nUser Name;Last Name\r\nann;${cell}\r\n`, 'latin1') }
    expect(readSheet(file, USER_COLUMNS, ['userName']).rows).toMatchObject([{ number: 4, cells: { lastName: name } }])
  },
)

// A refusal is better than accounts with wrong letters in their names. In the last row \xff, which
// UTF-8 never uses, spoils a file that otherwise reads well as UTF-8.
test.each([
  ['Russian on an English page', 'en', '\xc8\xe2\xe0\xed'],
  ['Russian from an old Macintosh', 'ru', '\x88\xe2\xe0\xed'],
  ['Polish from a Macintosh', 'pl', 'Pawe\xb8'],
  ['UTF-8 with a fault', 'de', 'M\xc3\xbcller \xff'],
])('a file whose letters can’t be told is refused: %s', (_, language, cell) => {
  const file = { language, bytes: Buffer.from(`User Name;Last Name\r\nann;${cell}\r\n`, 'latin1') }
  expect(() => readSheet(file, USER_COLUMNS, ['userName'])).toThrow()
})

test('rows that can’t be read fail by themselves, and a password in the wrong column isn’t kept', async () => {
  const { run } = await startSchool()
  // The template brings the header and two samples, so Ann is row 4. Bo has no user name and would
  // sign in with the address that Ann's row has used. Cy has a cell too few, which puts the
  // password under Email, and Di one too many, which reaches past the header.
  const rows = [
    ...USER_TEMPLATE.map((row) => row.join(',')),
    'Ann,Lee,,lee@family.example,pebble17,Y,N',
    'Bo,Lee,,lee@family.example,pebble17,Y,N',
    'Cy,Lee,cylee,pebble17,Y,N',
    'Di,Lee,Jr,dilee,,pebble17,Y,N',
    'Eva,Lee,evalee,,Marigold527,Y,N',
  ]
  const { added, errors } = await run('importStudents', rows.join('\n'))
  expect(added).toBe(1)
  // Only the last part of the first reason, as `twice` of `config.uploader.errors.twice`.
  const reasons = errors.map(({ rowNumber, reasons }) => `${rowNumber} ${reasons[0]?.split('.').at(-1)}`)
  expect(reasons).toEqual(['2 sample', '3 sample', '5 twice', '6 emailFormat', '7 cells', '8 sample'])
  // In Cy's row the password column holds Y. That marks the row as shifted, so `withoutPassword`
  // leaves out `pebble17` from the email column too.
  expect(JSON.stringify(errors)).not.toMatch(/Marigold|pebble/)
})

// These faults concern the file as a whole, so the job fails and no row is noted. The last list
// has 20,000 rows, above the 10,000 allowed, and ends in good time only if a row is read by its
// own cells and not by the million of the header.
test.each([
  ['a picture', Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex'), 'notCsv'],
  ['an open quote', 'User Name,Password\n"ann,pebble17', 'notCsv'],
  ['other columns', 'Name,Class\nAnn,5B', 'header'],
  ['a header alone', 'User Name\n', 'noRows'],
  ['a million columns above many rows', `User Name${','.repeat(1_000_000)}\n${'a\n'.repeat(20_000)}`, 'tooManyRows'],
])('%s makes a failed job with a reason', async (_, content, reason) => {
  const { server, run } = await startSchool()
  expect(await run('importStaff', content)).toMatchObject({
    statusId: 'failed',
    reasons: [`config.uploader.errors.${reason}`],
  })
  // A bad file is the sender's affair, and the server's log stays empty.
  expect(server.told).toEqual([])
})

test('columns that aren’t known are told before accounts are made, and left out once the administrator agrees', async () => {
  const { server, admin, run } = await startSchool()
  const file = 'Birthday;User Name;Last Name;Password;Class\n2015-03-01;annlee;Lee;pebble17;5B'
  // Sent without `run`, as the refusal comes instead of a job. The columns are told in the order
  // of the header.
  const refused = await admin('POST /tenantSetup/importStudents', formWith(file, 'list.csv'))
  expect(refused).toMatchObject({
    status: 409,
    errorMsgKeys: [SETUP_REFUSALS.unknownColumns],
    data: { columns: ['Birthday', 'Class'] },
  })
  expect(findUserByLogin(server.db, 'annlee')).toBeUndefined()
  expect(await run('importStudents', file, { leavesOut: 'true' })).toMatchObject({ added: 1, failed: 0 })
  expect(findUserByLogin(server.db, 'annlee')).toMatchObject({ lastName: 'Lee' })
})

test('a user name that is known makes nobody another person before the administrator has said so, row by row', async () => {
  const { server, admin, run } = await startSchool()
  const header = 'First Name,Last Name,User Name,Email,Password,Active'
  const [family, start] = ['familie.klein@home.example', 'pebble17']
  // Ida has no user name, so the address of the family becomes her login.
  const first = [`Ida,Klein,,${family},${start},Y`, `Ben,Bauer,bbauer,,${start},Y`, `Zoë,O'Neil,zoe,,${start},Y`]
  await run('importStudents', [header, ...first].join('\n'))
  const [ida, ben] = [idOf(server, family), idOf(server, 'bbauer')]

  // Otto's row has no user name either and leads by the address to Ida's account, and `bbauer`
  // gets another last name: both are asked about. Zoë loses only her dots and gets another
  // apostrophe, which makes nobody a different person.
  const next = [
    `Otto,Klein,,${family},marble18,Y`,
    'Ben,Berg,bbauer,,,Y',
    'Zoe,O’Neil,zoe,,,N',
    'Eva,Li,eva,,marble18,Y',
  ]
  const file = [header, ...next].join('\n')
  const asked = await admin('POST /tenantSetup/importStudents', formWith(file, 'list.csv'))
  expect(asked).toMatchObject({ status: 409, errorMsgKeys: [SETUP_REFUSALS.otherPeople] })
  expect(asked.data).toEqual({
    people: [
      { rowNumber: 2, userName: family, name: 'Ida Klein', newName: 'Otto Klein' },
      { rowNumber: 3, userName: 'bbauer', name: 'Ben Bauer', newName: 'Ben Berg' },
    ],
  })
  expect(findUserByLogin(server.db, 'eva')).toBeUndefined()

  // Only row 3 may rename. Ben becomes Berg, Zoe changes and Eva is added, while Otto's row fails
  // and leaves Ida her account.
  const job = await run('importStudents', file, { renaming: '3' })
  expect(job).toMatchObject({ added: 1, changed: 2, failed: 1, errors: [{ rowNumber: 2 }] })
  expect(findUserByLogin(server.db, family)).toMatchObject({ id: ida, firstName: 'Ida' })
  expect(findUserByLogin(server.db, 'bbauer')).toMatchObject({ id: ben, lastName: 'Berg' })
  // Changes are kept for changed rows only, so neither Eva's new account nor Otto's failed row is
  // among them.
  expect((await admin('POST /tenantSetup/getJobChanges', { id: job.id })).data).toMatchObject([
    { rowNumber: 3, before: { firstName: 'Ben', lastName: 'Bauer' }, after: { firstName: 'Ben', lastName: 'Berg' } },
    { rowNumber: 4, before: { firstName: 'Zoë', active: 'Y' }, after: { firstName: 'Zoe', active: 'N' } },
  ])
})

test('people get the same password, or an inactive account back, only once the administrator has said so', async () => {
  const { server, admin, run } = await startSchool()
  const colleague = idOf(server, 'teacher2')
  await admin('POST /staff/save', { id: colleague, user: { userStatus: false } })
  const file =
    'User Name,Email,Password,Active\nteacher2,,,Y\nann,ann@s.example,pebble17,Y\nben,ben@s.example,pebble17,Y'
  const send = (fields?: Record<string, string>) =>
    admin('POST /tenantSetup/importStaff', formWith(file, 'list.csv', fields))
  const people = [{ rowNumber: 2, userName: 'teacher2' }]
  expect(await send()).toMatchObject({ errorMsgKeys: [SETUP_REFUSALS.inactivePeople], data: { people } })
  const refused = { errorMsgKeys: [SETUP_REFUSALS.sharedPasswords], data: { count: 2 } }
  // The header is row 1, so 0 is the number of no person: the question counts as answered, and
  // nobody is made active. The next question, about the password of two rows, follows.
  expect(await send({ activating: '0' })).toMatchObject(refused)
  expect(findUserByLogin(server.db, 'ann')).toBeUndefined()

  // Without leave for row 2 the status in its cell is dropped. Nothing else is left to change
  // there, so the row counts as unchanged and not as failed.
  expect(await run('importStaff', file, { activating: '0' })).toMatchObject({ added: 2, unchanged: 1, failed: 0 })
  expect(findUserByLogin(server.db, 'teacher2')?.isActive).toBe(false)
  // The 0 does no harm beside real numbers, and row 2 is now allowed.
  await run('importStaff', file, { activating: '0,2' })
  expect(findUserByLogin(server.db, 'teacher2')?.isActive).toBe(true)
})

test('a list without user names finds its students by name and address, and doubles nobody', async () => {
  const { server, admin, run } = await startSchool()
  const [start, family] = ['pebble17', 'familie.klein@home.example']
  const first = [`Ida,Klein,iklein,${family},${start}`, `Wei,Li,,wei@schol.example,${start}`]
  await run('importStudents', ['First Name,Last Name,User Name,Email,Password', ...first].join('\n'))
  const wei = idOf(server, 'wei@schol.example')
  // Only the address is corrected. Wei still signs in with the old one, so the next list can't
  // find the account by its login.
  await admin('POST /student/save', { id: wei, user: { emailAddress: 'wei@school.example' } })

  const next = [
    `Ida,Klein,${family},${start}`,
    `Wei,Li,wei@school.example,${start}`,
    `Otto,Klein,otto@home.example,${start}`,
  ]
  const file = ['First Name,Last Name,Email,Password', ...next].join('\n')
  // Ida is found although the list lacks her user name, and Wei by the corrected address. Both
  // rows bring the password that is stored already, so nothing changes, and Otto alone is new.
  expect(await run('importStudents', file)).toMatchObject({ added: 1, changed: 0, unchanged: 2, failed: 0 })
  // Eva has Ida's address but another first name. Ida signs in as `iklein`, which leaves the
  // address free as Eva's login.
  const sister = ['First Name,Last Name,Email,Password', `Eva,Klein,${family},${start}`].join('\n')
  expect(await run('importStudents', sister)).toMatchObject({ added: 1, failed: 0 })
})

test('siblings with one address keep an account each in a list without user names', async () => {
  const { server, run } = await startSchool()
  const listOf = (columns: string, names: string[], rest: string) =>
    [`First Name,Last Name,Email,${columns}`, ...names.map((name) => `${name},Klein,klein@home.example,${rest}`)].join(
      '\n',
    )
  for (const name of ['Ida', 'Ben'])
    await run('importStudents', listOf('User Name,Password', [name], `${name}klein,pebble17`))
  // Rows 2 and 3 find Ida and Ben by name and address, and bring a new start password. Otto, row
  // 4, gets the address as his login. Eva, row 5, would need the same login, and row 6 means Ida
  // once more, so both fail as `twice`.
  const job = await run('importStudents', listOf('Password', ['Ida', 'Ben', 'Otto', 'Eva', 'Ida'], 'marble18'))
  expect(job).toMatchObject({ changed: 2, added: 1, failed: 2, errors: [{ rowNumber: 5 }, { rowNumber: 6 }] })
  for (const login of ['idaklein', 'benklein', 'klein@home.example'])
    expect((await trySignIn(server, login, 'marble18')).errorMsgKeys).not.toContain('error.login.bad.credentials')
})

test('students who have signed in with their address keep their accounts under the user names of the next list', async () => {
  const { server, admin, run } = await startSchool()
  const [family, other] = ['klein@home.example', 'li@home.example']
  const listOf = (...rows: string[]) => ['First Name,Last Name,Email,Password,User Name', ...rows].join('\n')
  await run('importStudents', listOf(`Ida,Klein,${family},pebble17`, `Wei,Li,${other},pebble17`))
  const [ida, wei] = [idOf(server, family), idOf(server, other)]

  // Row 2 moves Ida's account to `iklein`, found by the address in spite of its capitals. Eva is
  // new, and row 5 repeats Ida. Rows 6 and 7 both could be the Wei who is known, so `findUnnamed`
  // picks neither and two accounts are added.
  const next = [
    'Ida,Klein,Klein@Home.example,marble18,iklein',
    `Eva,Klein,${family},marble18,eklein`,
    `Ben,Klein,${family},marble18,`,
    `Ida,Klein,${family},marble18,iklein`,
    `Wei,Li,${other},marble18,wli`,
    `Wei,Li,${other},marble18,weili`,
  ]
  // Even with leave to rename, Ben's row 4 fails: he would sign in with the address, which row 2
  // has used up as Ida's old login.
  const job = await run('importStudents', listOf(...next), { renaming: '4' })
  expect(job).toMatchObject({ added: 3, changed: 1, failed: 2, errors: [{ rowNumber: 4 }, { rowNumber: 5 }] })
  expect((await trySignIn(server, 'iklein', 'marble18')).errorMsgKeys).not.toContain('error.login.bad.credentials')
  // Ida's account has kept its id under the new user name, and the old account of Wei is
  // untouched.
  expect([idOf(server, 'iklein'), idOf(server, other)]).toEqual([ida, wei])
  expect(findUserByLogin(server.db, family)).toBeUndefined()
  expect((await admin('POST /tenantSetup/getJobChanges', { id: job.id })).data).toMatchObject([
    { rowNumber: 2, before: { userName: family }, after: { userName: 'iklein' } },
  ])
})

test('nobody is asked whether a girl has become her brother while she is in the list herself', async () => {
  const { server, run } = await startSchool()
  const rowOf = (name: string, userName = '') => `${name},Klein,klein@home.example,pebble17,${userName}`
  const listOf = (...rows: string[]) => ['First Name,Last Name,Email,Password,User Name', ...rows].join('\n')
  await run('importStudents', listOf(rowOf('Ida')))
  const ida = idOf(server, 'klein@home.example')
  // Ben's row leads to Ida's account, but row 3 names her herself, so `findDoubts` drops the
  // question. In the import Ben's row is refused before its login is noted as used, which leaves
  // the account to Ida's own row.
  const job = await run('importStudents', listOf(rowOf('Ben'), rowOf('Ida', 'iklein')))
  expect(job).toMatchObject({ changed: 1, failed: 1, errors: [{ rowNumber: 2 }] })
  expect(idOf(server, 'iklein')).toBe(ida)
})

test('a list that is imported again replaces the passwords of the last list, but none that somebody has chosen', async () => {
  const { server, admin, run } = await startSchool()
  const listWith = (password: string) =>
    `User Name,Password\n${['ann', 'ben', 'eva'].map((one) => `${one},${password}`).join('\n')}`
  await run('importStudents', listWith('pebble17'))
  const { ask: ann } = await trySignIn(server, 'ann', 'pebble17')
  await ann('POST /user/acceptTermsAndConditions')
  const [newPassword, repeatNewPassword] = ['mine2own', 'mine2own']
  await ann('POST /changeprofile/password', { currentPassword: 'pebble17', newPassword, repeatNewPassword })
  // A password that the office has set counts like a chosen one: the next list must not replace
  // it.
  const reset = { userId: idOf(server, 'eva'), password: 'office99', repeatPassword: 'office99' }
  expect((await admin('POST /user/password/save', reset)).status).toBe(200)

  // Ann and Eva no longer take a start password, so their rows are unchanged. Only Ben still has
  // that of the last list, and gets the new one.
  expect(await run('importStudents', listWith('marble18'))).toMatchObject({ changed: 1, unchanged: 2, failed: 0 })
  const signIns = [
    await trySignIn(server, 'ann', 'mine2own'),
    await trySignIn(server, 'ben', 'marble18'),
    await trySignIn(server, 'eva', 'office99'),
  ]
  expect(signIns.flatMap(({ errorMsgKeys }) => errorMsgKeys)).not.toContain('error.login.bad.credentials')
})

test('a marketing list sets the tips of staff, but a later choice of their own wins', async () => {
  const { server, run } = await startSchool()
  const day = Date.UTC(2026, 7, 1)
  // One millisecond after the day of the list is late enough for the choice to win.
  setEmailOptIn(server.db, idOf(server, 'teacher2'), false, day + 1)
  const rows = ['teacher', 'teacher2', 'student1'].map((login) => `Y,${login}@demo-school.example`)
  const job = await run('uploadMarketing', `Opt In,Email\n${rows.join('\n')}`, { listedAt: String(day) })
  // `teacher` is set, `teacher2` has chosen later, and `student1` fails because the list looks for
  // staff only.
  expect(job).toMatchObject({ changed: 1, failed: 2 })
  expect(server.db.all('SELECT login FROM account WHERE email_opt_in')).toEqual([{ login: 'teacher' }])
})

test('jobs are found by word, status, kind, time and person, and only by those who may start their kind', async () => {
  const { server, admin, run } = await startSchool()
  const { startTime } = await run('uploadMarketing', 'Email,Opt In\nteacher@demo-school.example,N')
  const find = async (body: object, ask = admin) =>
    ((await ask('POST /tenantSetup/findJob', body)).data as JobRecord[]).map(({ filename }) => filename)
  // The latest job comes first. `grade-5.csv` is the import that the demo school starts with.
  expect(await find({})).toEqual(['list.csv', 'grade-5.csv'])
  expect(await find({ query: 'GRADE' })).toEqual(['grade-5.csv'])
  expect(await find({ filter: { statusId: 'completed', userName: 'okafor' } })).toEqual(['list.csv'])
  // An empty status filters nothing, as the demo import is found although it ended with errors.
  expect(await find({ filter: { typeId: JOB_TYPE_IDS.STUDENT, statusId: '' } })).toEqual(['grade-5.csv'])
  // Both ends of the time span belong to it, so a span of a single moment finds the job that
  // started then.
  expect(await find({ filter: { startTime, endTime: startTime } })).toEqual(['list.csv'])
  expect(await find({ filter: { userId: idOf(server, 'teacher') } })).toEqual([])
  const { ask } = await addStaff(server, admin, 'marketer', 'MARKETING_REGISTRATION_MANAGE')
  // The permission for marketing shows the marketing job alone, not the import of students.
  expect(await find({}, ask)).toEqual(['list.csv'])
})

test('the results of an import outlive the account that has run it', async () => {
  const { server, admin } = await startSchool()
  const importer = await addStaff(server, admin, 'importer', 'USER_MANAGE')
  // The row has nothing but a user name and fails, which leaves one error to be read once the
  // importer's account is deleted.
  const { data: id } = await importer.ask('POST /tenantSetup/importStudents', formWith('User Name\nann', 'list.csv'))
  await server.jobs.whenIdle()
  expect((await admin('POST /staff/delete', { id: importer.id })).status).toBe(200)
  expect((await admin('POST /tenantSetup/getJobErrors', { id })).data).toHaveLength(1)
})
