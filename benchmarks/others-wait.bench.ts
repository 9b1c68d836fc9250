/*
 * Puts one heavy work after another on a school's server and measures meanwhile how long a second
 * user waits for answers. A server in this process first fills a data folder and closes; only then
 * does the measured server start on that folder. The second user lives in a worker thread and
 * tells its slowest answer when asked. Cards, class and connections are made ready before the
 * first work, so that their cost falls into no measurement. A wait that is too long sets the exit
 * code, and the works after it still run.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import sharp from 'sharp'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { hashPassword } from '#tenant-server/src/auth/passwords.ts'
import { addUser } from '#tenant-server/src/auth/users.ts'
import { packText } from '#tenant-server/src/codec/packText.ts'
import { plainPdf } from '#tenant-server/src/resources/conversions/plainPdf.ts'
import { addEntry } from '#tenant-server/src/resources/drive/core/addEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { buildFolder, root } from '../scripts/folders.mjs'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** How long the others of a school wait for an answer at most, while one user has the server do something heavy. */

const LIMIT = 50
/** The students of a class. */
const PHONES = Array.from({ length: 30 }, (_, index) => `phone${index}`)

const data = await mkdtemp(join(tmpdir(), 'orvanta-others-'))
const folderId = await fillSchool()
const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--data', data])
/**
 * In this order: teacher2, who owns the big folder and does most of the heavy work; teacher, whose
 * waiting is measured in the worker; and student1, who writes the notebook.
 */
const cookies = [await signIn('teacher2'), await signIn('teacher'), await signIn('student1')] as const
// In a thread of its own, so that what the busy user's client has to do counts for nobody's waiting.
const other = new Worker(join(root, 'scripts/run-typescript.mjs'), {
  argv: [join(root, 'benchmarks/support/otherUser.ts')],
  workerData: { url: school.url, cookie: cookies[1] },
})
try {
  // The answer is read to its end but its status isn't looked at, so a refused password finishes
  // its work like any other answer.
  const busy = async (path: string, body: object) => (await post(path, body, cookies[0])).text()
  // The long descriptions hold nothing but the letter a, so this agrees with them for 400 letters
  // from nearly every place and then fails at the b.
  const searchString = `${'a'.repeat(400)}b`
  // A paragraph has 52 characters: 40 of them make 2,080, in 20 components of 40 cards about 1.7
  // million.
  const content = '<p style="text-align: center"><b>Rain</b> falls.</p>'.repeat(40)
  const components = Array.from({ length: 20 }, () => ({ type: 'text', blob: { content } }))
  const cards = Array.from({ length: 40 }, () => ({ type: 'TEACHER', components }))
  const photos = packText(JSON.stringify({ type: 'TEACHER', components: Array.from({ length: 2 }, describePhoto) }))
  // Stored ahead of the works, so that the look at it is measured without the saving.
  const inkCard = await addCard({ card: { type: 'TEACHER', components: [{ type: 'scribble', blob: writeInk() }] } })
  const learners = await openClass()
  await openConnections()
  // These are functions, so nothing runs before the loop calls it. 'nothing else' has to stay
  // first, because the first wait becomes the measure for the others.
  const works: Record<string, () => Promise<unknown>> = {
    'nothing else': () => new Promise((resolve) => setTimeout(resolve, 1000)),
    'a search through 40 MB of descriptions': () => busy('/drive/list', { searchString, filter: { allDrive: true } }),
    'a copy of 2,000 entries': () => busy('/drive/copy', { idList: [folderId] }),
    'a new lesson with 1.7 MB of text': () => busy('/lesson/saveLesson', { cards }),
    'a card with two photos of 1 MB': () => addCard({ compressedCardData: photos }),
    'a look at a card with 1 MB of ink': () => busy('/card/findById', { id: inkCard.id }),
    'a student’s text of 4,000 paragraphs, written anew at two devices': writeTwice,
    'thirty photos of 4 MB from phones': () => Promise.all(learners.map(({ sendPhoto }) => sendPhoto())),
    'a workbook of 25 pages, opened by thirty': () => Promise.all(learners.map(({ openWorkbook }) => openWorkbook())),
    '200 wrong passwords': () =>
      Promise.all(
        Array.from({ length: 200 }, (_, index) => busy('/login/submit', { userId: `${index}`, password: 'no' })),
      ),
  }
  let idle = 0
  for (const [name, work] of Object.entries(works)) {
    const wait = await slowestAnswer(work)
    // What a busy machine adds by itself is no fault of the server's.
    idle ||= wait
    console.log(`during ${name}: ${wait.toFixed(0)} ms, at most ${(idle + LIMIT).toFixed(0)}`)
    // With an idle wait of 4 ms, a later work may bring the wait to 54 ms. The idle round is held
    // against itself and so can't fail.
    if (wait > idle + LIMIT) process.exitCode = 1
  }
} finally {
  // The worker goes first, so that it doesn't ask a server that has stopped. The folder goes last,
  // as the server works in it.
  await other.terminate()
  school.stop()
  await rm(data, { recursive: true })
}

/**
 * As many as a school's server has had before. When a program first has more than ever, Linux makes room for twice as many,
 * and the program stands still for up to 0.1 seconds.
 */
async function openConnections(): Promise<void> {
  const { hostname, port } = new URL(school.url)
  // All are held open together until the request below is answered; opened one by one and closed
  // again, they would never reach the number.
  const sockets = Array.from({ length: 1100 }, () => connect(Number(port), hostname))
  await Promise.all(sockets.map((socket) => once(socket, 'connect')))
  // The last of them has been let in once this is answered.
  await post('/login/user', {}, cookies[0])
  for (const socket of sockets) socket.destroy()
}

/** Gives a folder of 2,000 entries. As many with long descriptions lie beside it. */
async function fillSchool(): Promise<string> {
  const server = await start({ file: join(data, 'school.sqlite'), passwordCost: 4 })
  await seedDemoSchool({ ...server, password: PASSWORD, passwordCost: 4 })
  const actor = actorFor(server.db, 'teacher2')
  const folder = addEntry(actor, { objectType: 'CATEGORY', name: 'Year' })
  const add = (name: string, description: string, folderId?: string) =>
    addEntry(actor, { objectType: 'URL', name, folderId, properties: { description } })
  // Hashed once for all thirty, who share the password; the low cost keeps the filling and their
  // signing in short.
  const password = await hashPassword(PASSWORD, 4)
  const student = { type: 'STUDENT', firstName: 'Kim', password, termsAcceptedAt: Date.now() } as const
  server.db.together(() => {
    for (const login of PHONES) addUser(server.db, { ...student, id: login, login, lastName: login })
    for (let index = 0; index < 2000; index++) {
      add(`Sheet ${index}`, 'Homework for the second half of the year.', folder.id)
      // 2,000 times 19,000 letters are the 38 MB that the search goes through. Without a folder's
      // id they lie outside the folder that is copied.
      add(`Long ${index}`, 'a'.repeat(19_000))
    }
  })
  await server.close()
  return folder.id
}

/** The school joins what a student has written in a lesson with what came from another device meanwhile. */
async function writeTwice(): Promise<void> {
  const write = (word: string) => Array.from({ length: 4000 }, (_, index) => `<p>${word}${index}</p>`).join('')
  // Undefined in the first round, so JSON leaves it out and a new note is made. The rounds after
  // it send the id from that first answer and so write to the same note.
  let id: string | undefined
  for (const word of ['rain', 'snow', 'hail']) {
    const note = { id, name: 'Weather', components: [{ blob: { content: write(word) } }] }
    // What the device says it has loaded stays the text of 'rain'. When 'hail' is sent, 'snow' has
    // been written in between, so the two have to be joined.
    const notebook = { name: 'Science', sectionName: 'Notes', note, loaded: write('rain') }
    const answer = await post('/notebook/quickCreateNotebook', notebook, cookies[2])
    const { id: noteId } = await dataOf<{ id: string }>(answer)
    id ??= noteId
  }
}

/**
 * Each card gets a lesson of its own. What is sent holds the card either as an object or as packed
 * text.
 */
async function addCard(sent: object): Promise<{ id: string }> {
  const { id: lessonId } = await dataOf<{ id: string }>(await post('/lesson/saveLesson', {}, cookies[0]))
  return dataOf(await post('/card/saveOrUpdate', { lessonId, ...sent }, cookies[0]))
}

/** What a class has written by hand in an hour. */
function writeInk() {
  // Gives 0 to 1,000 with at most two decimals. A point then takes some 24 characters of JSON, and
  // 45,000 of them about 1 MB.
  const place = () => Math.round(Math.random() * 100_000) / 100
  const points = Array.from({ length: 45_000 }, () => ({ x: place(), y: place() }))
  return { __groups: [{ points: [{ points }] }] }
}

/** Thirty students, to whom their teacher shows a workbook. */
async function openClass() {
  const ask = async <Data = Record<string, string>>(path: string, body: object = {}) =>
    dataOf<Data>(await post(path, body, cookies[0]))
  // The inner request is answered first, and its data is the body of the one that starts the
  // session.
  const { sessionCode = '' } = await ask('/session/start', await ask('/session/create'))
  const { sessionToken } = await ask('/classroom/session/join', { userName: 'Lee', sessionCode, mode: 'presenter' })
  const pages = Array.from({ length: 25 }, (_, page) =>
    Array.from({ length: 30 }, () => `Task ${page}: draw the pond.`),
  )
  const workbook = await send('/fundara/resource/upload', plainPdf(pages), 'Workbook.pdf', cookies[0])
  const { objectId: resourceId } = await dataOf<{ objectId: string }>(workbook)
  const card = { components: [{ type: 'document', blob: { resourceId } }] }
  const activityType = { id: POLL_KINDS.creative.typeId }
  await ask('/poll/startPollQuestion', { pollQuestion: { sessionToken, activityType, activityOptions: [], card } })
  // Drawn once, before the students join, so that making it counts in no measurement; all thirty
  // send the same bytes.
  const photo = await drawPhoto()
  const joinClass = async (login: string) => {
    const own = await signIn(login)
    // Later requests need both: the cookies of the signed-in user and those that joining the
    // session gave.
    const Cookie = `${own}; ${cookiesOf(await post('/classroom/session/join', { userName: login, sessionCode }, own))}`
    const readPage = async (page: number) => {
      const address = `${school.url}/fundara/resource/downloadResourcePage?resourceId=${resourceId}&pageNumber=${page}`
      return readWhole(await fetch(address, { headers: { Cookie, Accept: 'image/*' } }))
    }
    return {
      sendPhoto: async () => readWhole(await send('/fundara/file', photo, 'photo.jpg', Cookie)),
      // Pages are counted from 1, so index 0 asks for page 1. Thirty students with 25 pages each
      // make 750 requests at once.
      openWorkbook: () => Promise.all(pages.map((_, index) => readPage(index + 1))),
    }
  }
  return Promise.all(PHONES.map(joinClass))
}

/**
 * Reading the body makes a work last until the whole answer has come. A refused request throws and
 * ends the benchmark, since a quick refusal would look like little load.
 */
async function readWhole(answer: Response): Promise<void> {
  if (!answer.ok) throw new Error(await answer.text())
  await answer.arrayBuffer()
}

/** Some 4 MB, as a phone takes it. */
function drawPhoto(): Promise<Uint8Array> {
  const create = { width: 4000, height: 3000, channels: 3, background: 'green' } as const
  return sharp({ create: { ...create, noise: { type: 'gaussian', mean: 128, sigma: 30 } } })
    .jpeg({ quality: 78 })
    .toBuffer()
}

function send(path: string, content: Uint8Array, name: string, Cookie: string): Promise<Response> {
  const form = new FormData()
  form.append('baseType', 'FILE_GROUP')
  form.append('baseId', randomUUID())
  form.append('file', new Blob([new Uint8Array(content)]), name)
  return fetch(school.url + path, { method: 'POST', body: form, headers: { Cookie } })
}

function describePhoto() {
  // Base64 makes four characters of three bytes, so 750,000 bytes become a million characters.
  // Random bytes leave packing little to save.
  const url = `data:image/jpeg;base64,${randomBytes(750_000).toString('base64')}`
  return { type: 'image', blob: { url } }
}

/**
 * The type is only the caller's word for the answer's shape; nothing checks it here.
 */
async function dataOf<Data>(answer: Response): Promise<Data> {
  if (!answer.ok) throw new Error(await answer.text())
  return ((await answer.json()) as { data: Data }).data
}

async function signIn(userId: string): Promise<string> {
  return cookiesOf(await post('/login/submit', { userId, password: PASSWORD }))
}

/** As pages ask: each request has a key, under which its answer is kept. */
function post(path: string, body: object, Cookie = ''): Promise<Response> {
  // The key is new for each call, so that no request is given the kept answer of an earlier one.
  return fetch(`${school.url}/fundara${path}`, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { 'Content-Type': 'application/json', [REQUEST_HEADERS.key]: randomUUID(), Cookie },
  })
}

async function slowestAnswer(work: () => Promise<unknown>): Promise<number> {
  // This report is thrown away. Asking for it ends the time before, so that the next one covers
  // only the time of the work.
  await askForReport()
  await work()
  return askForReport()
}

/** The longest that the other user has waited since the last report. */
async function askForReport(): Promise<number> {
  other.postMessage('report')
  // Takes the next message, whatever it is, so a second report mustn't be asked for before the
  // first has come.
  const [slowest] = await once(other, 'message')
  return slowest
}
