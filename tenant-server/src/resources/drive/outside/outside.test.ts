import { once } from 'node:events'
import { createServer, get, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { type Ask, PASSWORD, startTestServer } from '../../../testServer.ts'
import type { DriveSources } from './DriveSources.ts'
import { startStandInCloud } from './standInCloud.ts'

/**
 * The fields that these tests read from answers of several kinds. Answers are cast to it
 * unchecked, so a field may be absent at run time.
 */
interface Row {
  id: string
  objectId: string
  name: string
  url: string
  sourceType: string
}

const privateHosts = ['127.0.0.1', 'localhost']

async function schoolWith(driveSources: DriveSources, hosts = privateHosts) {
  const server = await startTestServer({ driveSources, privateHosts: hosts })
  return { ...server, teacher: await server.signIn('teacher2') }
}

async function cloudSchool() {
  const cloud = await startStandInCloud()
  onTestFinished(cloud.close)
  return { cloud, ...(await schoolWith(cloud.sources)) }
}

const rowsOf = async (ask: Ask, body: object) => (await ask('POST /drive/list', body)).data as Row[]
const namesOf = async (ask: Ask, body: object) => (await rowsOf(ask, body)).map(({ name }) => name)
/**
 * Takes an address as the server gave it and cuts everything up to and including the first
 * /fundara, because the download helper wants only the path behind it.
 */
const textAt = async (ask: Ask, address: string) => (await ask.download(address.replace(/^.*?\/fundara/, ''))).text()
const fileOf = ({ objectId }: Row) => `/fundara/resource/downloadResourceFile?resourceId=${objectId}`

/**
 * The state is made when connecting starts and must come back with the code, so each test that
 * finishes connecting has to fetch one first, as the same user.
 */
async function stateFor(ask: Ask, sourceType: string) {
  const { url } = (await ask('POST /drive/connect', { sourceType })).data as Row
  return new URL(url).searchParams.get('state')
}

test('what is not set up is not offered', async () => {
  const { teacher } = await schoolWith({})
  const { data } = await teacher('POST /drive/providers', { includeExternalDrives: true, includeWebResources: true })
  // These two belong to the school itself and are there without any setting, even though external
  // drives are asked for.
  expect((data as Row[]).map(({ sourceType }) => sourceType)).toEqual(['user_drive', 'user_community'])
  expect(await teacher('POST /content/search', { contentType: 'web', keywords: 'moon' })).toMatchObject({
    errorMsgKeys: ['error.web.search.not.available'],
  })
  expect(await teacher('POST /drive/connect', { sourceType: 'googledrive' })).toMatchObject({ status: 403 })
  expect(
    await teacher('POST /drive/connectRepository', { userName: 'a', password: 'b', serverUrl: 'a.example' }),
  ).toMatchObject({ status: 403 })
})

test('a drive that is disconnected while its token is being renewed stays so', async () => {
  const { cloud, teacher, db } = await cloudSchool()
  const sourceType = 'googledrive'
  await teacher('POST /drive/finishConnecting', {
    sourceType,
    code: 'given',
    state: await stateFor(teacher, sourceType),
  })
  // The callback disconnects in the midst of the renewal. By the time renewConnection compares, no
  // connection is stored, which differs from the one that was held, so it must save nothing.
  cloud.expireToken(async () => void (await teacher('POST /drive/disconnect', { sourceType })))
  await teacher('POST /drive/list', { sourceType })
  // A renewal that saved without comparing would bring the row back.
  expect(db.all('SELECT 1 FROM drive_connection')).toEqual([])
})

test('what is written at Google comes as a PDF', async () => {
  const { teacher } = await cloudSchool()
  const sourceType = 'googledrive'
  await teacher('POST /drive/finishConnecting', {
    sourceType,
    code: 'given',
    state: await stateFor(teacher, sourceType),
  })
  const [plan] = await rowsOf(teacher, { sourceType, categoryObjectId: sourceType, searchString: 'plan' })
  // The name at Google has no ending. The transform adds .pdf, and the object type follows from
  // that new name.
  expect(plan).toMatchObject({ name: 'Lesson plan.pdf', objectType: 'PDF' })
  // The bytes have to be a PDF as well, not just the name.
  expect(await textAt(teacher, plan!.url)).toContain('%PDF')
})

test.each(['googledrive', 'drop_box', 'sky_drive'])(
  '%s connects, lists, searches, copies, and is lost when revoked',
  async (sourceType) => {
    const { cloud, teacher, signIn, db } = await cloudSchool()
    // The state comes from another teacher's request, while the code is sent by this one. It must
    // be refused, or an account could be connected under the wrong user.
    const foreign = { sourceType, code: 'given', state: await stateFor(await signIn('teacher'), sourceType) }
    expect(await teacher('POST /drive/finishConnecting', foreign)).toMatchObject({ status: 403 })
    // The same code is used again, now with a state of the teacher's own, so the refusal above can
    // only have been due to the state.
    await teacher('POST /drive/finishConnecting', { ...foreign, state: await stateFor(teacher, sourceType) })
    // The secret is sealed before it is stored, so these words must not be readable in the row.
    expect(JSON.stringify(db.all('SELECT * FROM drive_connection'))).not.toMatch(/first|again/)

    // Taking the folder from the first place relies on folders being sorted before files.
    const [folder, moon] = (await rowsOf(teacher, { sourceType })) as [Row, Row]
    expect([folder, moon]).toMatchObject([
      { name: 'Maths', objectType: 'CATEGORY' },
      { name: 'Moon.svg', objectType: 'SVG' },
    ])
    // From here the old token no longer works, so the next listing succeeds only if the token is
    // renewed on the way.
    cloud.expireToken()
    expect(await namesOf(teacher, { sourceType, categoryObjectId: folder.id })).toEqual(["Pupil's table.pdf"])
    // The apostrophe is the point of this search: Google wants it behind a backslash, Graph wants
    // it doubled, and Dropbox takes it as it is in JSON.
    expect(await namesOf(teacher, { sourceType, categoryObjectId: sourceType, searchString: "l's" })).toEqual([
      "Pupil's table.pdf",
    ])
    expect(await textAt(teacher, moon.url)).toContain('<circle')
    // The picture comes first and could be copied, but the folder after it is refused. The single
    // entry found further down shows that the picture was not kept from this attempt.
    expect(await teacher('POST /drive/copy', { sourceType, idList: [moon.id, folder.id] })).toMatchObject({
      status: 403,
    })
    await teacher('POST /drive/copy', { sourceType, idList: [moon.id] })

    cloud.revoke()
    // Renewing can't help once access is revoked, so the user gets a message about the connection
    // itself.
    expect(await teacher('POST /drive/list', { sourceType })).toMatchObject({
      status: 400,
      errorMsgKeys: ['error.invalid.oauthAccessToken'],
    })
    const own = await rowsOf(teacher, {})
    // An array must match in length too, so this also proves that there is exactly one copy.
    expect(own).toMatchObject([{ name: 'Moon.svg' }])
    // The copy lives in the school's own files and stays readable although the cloud is gone.
    expect(await textAt(teacher, fileOf(own[0]!))).toContain('<circle')
  },
)

test('the web search gives only web addresses, and a found picture is kept as a file', async () => {
  const { teacher, cloud } = await cloudSchool()
  const found = (await teacher('POST /content/search', { contentType: 'image', keywords: 'moon' })).data as Row[]
  expect(found).toMatchObject([{ title: 'moon', url: `${cloud.sources.searchUrl}/moon.svg` }])
  const add = (url: string) => teacher('POST /drive/addFromWeb', { componentType: 'IMAGE', name: 'moon', url })
  const { data: moon } = await add(found[0]!.url)
  expect(moon).toMatchObject({ objectType: 'SVG', name: 'moon' })
  // The entry is just called moon; the ending in the download's file name has to come from the
  // type of the file.
  const saved = await teacher.download(`${fileOf(moon as Row).replace('/fundara', '')}&forceSave=true`)
  expect(saved.headers.get('Content-Disposition')).toMatch(/moon\.svg$/)
  // The address can be reached but doesn't give a picture, so it is the type of what arrived that
  // is refused, not the address.
  expect(await add(`${cloud.sources.searchUrl}/search`)).toMatchObject({ errorMsgKeys: ['error.file.type'] })
  // A private address that isn't among the listed hosts is refused for its address.
  expect(await add('http://10.0.0.1/moon.svg')).toMatchObject({ errorMsgKeys: ['error.address.not.allowed'] })
})

test('a drive on another server is browsed and copied from, without its password being kept', async () => {
  const other = await startTestServer()
  const { teacher, db, vault } = await schoolWith({ userRepositories: true })
  const connect = (ask: Ask, password: string) =>
    ask('POST /drive/connectRepository', { userName: 'teacher', password, serverUrl: other.url })
  // This school lists no private hosts, so even the right password doesn't get it to the other
  // server.
  expect(await connect((await schoolWith({ userRepositories: true }, [])).teacher, PASSWORD)).toMatchObject({
    errorMsgKeys: ['error.address.not.allowed'],
  })
  expect(await connect(teacher, 'wrong')).toMatchObject({ status: 400, errorMsgKeys: ['error.invalid.credential'] })
  await connect(teacher, PASSWORD)
  // The secret is unsealed first, since a sealed one would not show the password in any case.
  expect(vault.unseal(db.value<string>('SELECT secret FROM drive_connection')!)).not.toContain(PASSWORD)

  // Its sign-in there ends, and is renewed by the token.
  other.wait(24 * 60 * 60_000)
  const repository = { sourceType: 'user_repo' }
  const found = await rowsOf(teacher, { ...repository, searchString: 'weather', filter: { allDrive: true } })
  const { data } = await teacher('POST /drive/copy', { ...repository, idList: found.map(({ id }) => id) })
  const copyOf = (name: string) => (data as Row[]).find((copy) => copy.name === name)!
  // A link is copied as a link and keeps its address, while the picture below arrives with its
  // content.
  expect(copyOf('Clouds from above')).toMatchObject({ url: 'https://example.org/clouds' })
  expect(await textAt(teacher, fileOf(copyOf('The water cycle')))).toContain('<svg')

  const own = await rowsOf(teacher, {
    ...repository,
    filter: { allDrive: true, objectTypes: ['LESSON', 'ASSESSMENT'] },
  })
  const idList = ['Fractions', 'Nature and numbers'].map((name) => own.find((row) => row.name === name)!.id)
  const entries = () => db.all('SELECT 1 FROM drive_entry').length
  const before = entries()
  // The unknown id stands last, so two good items are already prepared when it fails. The
  // unchanged number of entries shows that neither was kept.
  expect((await teacher('POST /drive/copy', { ...repository, idList: [...idList, 'gone'] })).status).toBe(400)
  expect(entries()).toBe(before)
  const copies = (await teacher('POST /drive/copy', { ...repository, idList })).data as Row[]
  // The copies come back in the order of idList.
  expect(copies).toMatchObject([{ name: 'Fractions' }, { name: 'Nature and numbers', activityCount: 15 }])
  expect(await teacher('POST /lesson/findById', { id: copies[0]!.objectId })).toMatchObject({
    data: { cards: { length: 7 } },
  })

  // With the device's token deleted and the sign-in run out, nothing is left to renew the session
  // with, and the user has to connect again.
  other.db.run('DELETE FROM device_token')
  other.wait(24 * 60 * 60_000)
  expect(await teacher('POST /drive/list', repository)).toMatchObject({ errorMsgKeys: ['error.invalid.credential'] })
})

test("another school's community is open to staff only", async () => {
  const other = await startTestServer()
  const { teacher, signIn } = await schoolWith({
    communities: [{ name: 'District', url: other.url, userName: 'teacher', password: PASSWORD }],
  })
  // The first two rows are the school's own drive and community, so the third is the other school.
  const [, , district] = (await teacher('POST /drive/providers', {})).data as Row[]
  const asked = { sourceType: district!.sourceType, serverRepoId: district!.id, categoryObjectId: district!.id }
  expect(await namesOf(teacher, asked)).toEqual(['Angles around us'])
  expect(await (await signIn('student1'))('POST /drive/list', asked)).toMatchObject({ status: 403 })
})

test("the log tells why another school's community doesn't open, and no password", async () => {
  const other = await startTestServer()
  // This account has the right password but hasn't accepted the terms, which gives a second reason
  // for a refused sign-in.
  other.db.run("UPDATE account SET terms_accepted_at = NULL WHERE login = 'teacher2'")
  const { port } = new URL(other.url)
  // Answers a sign-in with the given status and everything else with 502. It also sends back the
  // body it received, password included, so the last check of the test would notice if the log
  // quoted such an answer.
  const standIn = async (signIn: number) => {
    const server = createServer(async (request, response) => {
      const body = JSON.stringify({ data: {}, sent: await json(request) })
      response.writeHead(request.url?.endsWith('/login/submit') ? signIn : 502).end(body)
    }).listen(0, '127.0.0.1')
    onTestFinished(() => void server.close())
    // Port 0 lets the system choose one, which is known only once the server listens.
    await once(server, 'listening')
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  }
  // Each row holds the address, the login, the password, and the reason that the log must give.
  const schools = [
    [`http://127.0.0.1:${port}`, 'teacher', 'other42', 'The user name or password is wrong'],
    [`http://127.0.0.1:${port}`, 'teacher2', PASSWORD, 'Please accept the terms'],
    [`http://localhost:${port}`, 'teacher', PASSWORD, 'no --private-host names localhost'],
    ['http://127.0.0.1:1', 'teacher', PASSWORD, 'connect ECONNREFUSED'],
    [await standIn(403), 'teacher', PASSWORD, 'status 403'],
    // A proxy before a school that has stopped.
    [await standIn(200), 'teacher', PASSWORD, 'status 502'],
  ] as const
  const communities = schools.map(([url, userName, password]) => ({ name: url, url, userName, password }))
  // Only the numeric address is allowed here, so the row with localhost fails although it leads to
  // the same server.
  const { teacher, told } = await schoolWith({ communities }, ['127.0.0.1'])
  for (const [index, [url, , , reason]] of schools.entries()) {
    const asked = { sourceType: 'tenant_community', serverRepoId: `!community@${index}` }
    // The teacher learns only that it failed; the reason stands in the log.
    expect(await teacher('POST /drive/list', asked)).toMatchObject({ status: 400 })
    expect(told.at(-1)).toContain(`refused: sign-in at ${url}: ${reason}`)
  }
  expect(told.join()).not.toContain(PASSWORD)
})

/** With what the school's own teacher has at hand there. */
async function neighbours() {
  const other = await startTestServer({ developmentControls: true })
  const access = { name: 'District', url: other.url, userName: 'teacher', password: PASSWORD }
  const school = await schoolWith({ communities: [access] })
  /** Sends the address as it stands here, where other clients tidy it up first. */
  const open = async (ask: Ask, path: string, source = '!community@0') => {
    // The number behind !community@ is the community's place in the settings, counted from 0.
    const address = `${school.url}/fundara/resource/outsideFile/${source}/${path}`
    const { protocol, hostname, port } = new URL(address)
    // The path is cut from the raw text, because parsing it as a URL would already resolve parts
    // such as /../ before the request is sent. The parsed address only supplies protocol, host and
    // port.
    const options = { protocol, hostname, port, path: address.slice(school.url.length) }
    return new Promise<IncomingMessage>((resolve, reject) =>
      get({ ...options, headers: { Cookie: ask.readCookies() } }, resolve).on('error', reject),
    )
  }
  const idOf = (name: string) => other.db.value<string>('SELECT id FROM drive_entry WHERE name = ?', name)!
  const detailsOf = async (name: string) => {
    const asked = { sourceType: 'tenant_community', repoId: '!community@0', categoryObjectId: idOf(name) }
    return ((await school.teacher('POST /drive/item/details', asked)).data as { driveEntry: object }).driveEntry
  }
  return { ...school, other, open, idOf, detailsOf }
}

test("previews load another school's files and games through their own, and nothing that a browser runs", async () => {
  const { other, teacher, open } = await neighbours()
  const idOf = (name: string) => other.db.value<string>('SELECT object_id FROM drive_entry WHERE name = ?', name)!
  const [picture, game] = [idOf('The water cycle'), idOf('Animals in French')]
  const file = await open(teacher, `fundara/resource/downloadResourceFile?resourceId=${picture}`)
  expect([file.statusCode, file.headers['content-type']]).toEqual([200, 'image/svg+xml'])
  const read = async (path: string) => json(await open(teacher, path))
  expect(await read(`fundara/learningActivity/${game}?ts=1`)).toMatchObject({ data: { name: 'Animals in French' } })

  const ownerId = other.db.value<string>("SELECT id FROM account WHERE login = 'teacher'")!
  // The page is put straight into the other school's files, to see how a type that a browser would
  // run is passed on.
  const page = other.files.add('<script>alert(1)</script>', { type: 'text/html', name: 'page.html', ownerId }).id
  const { headers } = await open(teacher, `fundara/resource/downloadResourceFile?resourceId=${page}&framed=true`)
  // It arrives as an unnamed download of unknown type, and the sandbox holds even if it is opened.
  expect(headers).toMatchObject({
    'content-type': 'application/octet-stream',
    'content-disposition': 'attachment',
    'content-security-policy': expect.stringContaining('sandbox'),
  })
})

test('previews load nothing else from another school', async () => {
  const { other, teacher, signIn, open } = await neighbours()
  const fileId = other.db.value<string>("SELECT object_id FROM drive_entry WHERE name = 'The water cycle'")
  const file = `fundara/resource/downloadResourceFile?resourceId=${fileId}`
  // Only the status matters, so resume lets the body run off unread; otherwise the connection
  // would stay occupied.
  const statusOf = async (...asked: Parameters<typeof open>) => (await open(...asked)).resume().statusCode
  expect(await statusOf(await signIn('student1'), file)).toBe(403)
  // Only one community is set up, no repository is connected, and user_drive isn't an outside
  // source.
  for (const source of ['!community@1', '!repository@', 'user_drive'])
    expect(await statusOf(teacher, file, source), source).toBe(403)

  // Paths that get through are gathered, so that a failure names all of them at once.
  const passed: string[] = []
  // Besides routes that aren't for showing, these try to leave the allowed path with dots,
  // backslashes, single and double percent-encoding, an encoded letter, an encoded question mark
  // and a line break.
  for (const path of [
    'learningActivity/export?learningActivityId=1',
    'login/user',
    'lesson/export?lessonId=1',
    'resource/../login/user',
    'learningActivity/..',
    'learningActivity/../login/user',
    'learningActivity/%2e%2e%2flogin%2fuser',
    'learningActivity/%252e%252e%252flogin%252fuser',
    'learningActivity/..\\login\\user',
    'learningActivity/..%5clogin%5cuser',
    'learningActivity/%65xport',
    'learningActivity/1%3f',
    'learningActivity/1%0a',
  ])
    if ((await statusOf(teacher, `fundara/${path}`)) !== 403) passed.push(path)
  expect(passed).toEqual([])
  // Nobody has even signed in there.
  expect(other.db.all('SELECT 1 FROM session')).toEqual([])
})

test("the details of another school's items hold what previews show, and nobody's rights", async () => {
  const { detailsOf } = await neighbours()
  const lesson = await detailsOf('Fractions')
  expect(lesson).toMatchObject({ name: 'Fractions', cards: { length: 7 }, rights: { edit: false, share: false } })
  // Checks field names, not values, so a field about people that is added later is caught as well.
  expect(Object.keys(lesson).filter((field) => /own|author|reader|user|access/i.test(field))).toEqual([])
  expect(await detailsOf('Animals in French')).toMatchObject({ activityType: 'FLASH_CARD' })
  expect(await detailsOf('Grade 5 questions')).toMatchObject({ assessmentSections: [{ activities: { length: 40 } }] })
})

test("another school's assessment opens without its questions when these don't come, and can be added", async () => {
  const { other, teacher, idOf, detailsOf } = await neighbours()
  const name = 'Nature and numbers'
  // The questions come at first, which shows that their absence further down is due to the failure
  // set up in between.
  expect(await detailsOf(name)).toMatchObject({ assessmentSections: [{ activities: { length: 15 } }] })
  // Status 200 with a body that isn't JSON: looking at the status alone would take this for a good
  // answer. The route that sets it up is there because neighbours starts the other school with
  // developmentControls.
  const page = { path: '/activity/findBySource', status: 200, body: '<html>Bad gateway</html>', times: 9 }
  await fetch(`${other.url}/__dev/fail`, { method: 'POST', body: JSON.stringify(page) })
  const opened = await detailsOf(name)
  expect(opened).toMatchObject({ name, activityCount: 15, rights: { copy: true } })
  // The sections are left out rather than given as empty, so the count of 15 doesn't stand beside
  // an empty list.
  expect(opened).not.toHaveProperty('assessmentSections')
  const source = { sourceType: 'tenant_community', repoId: '!community@0' }
  // Copying fetches the exported file and doesn't need the path that is failing.
  expect(await teacher('POST /drive/copy', { ...source, idList: [idOf(name)] })).toMatchObject({ data: [{ name }] })
})
