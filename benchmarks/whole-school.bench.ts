/*
 * Fills a school's database, starts the school's server on it and a bare one beside it, and lets
 * worker threads play the teachers and students. The same module runs on both sides: the main
 * thread posts the name of a step, and each worker takes it with its classes and posts back one
 * list of numbers. In a round for the school a poll is first asked and read by every student, then
 * answered by all at once, then counted. Only the sending of answers is timed.
 */
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { yearFrom } from '#tenant-server/contract/classes.ts'
import { SESSION_MESSAGE_TYPES as TYPES } from '#tenant-server/contract/sessions.ts'
import { hashPassword } from '#tenant-server/src/auth/passwords.ts'
import { addUser, type UserType } from '#tenant-server/src/auth/users.ts'
import { addClass } from '#tenant-server/src/resources/classes/saveClass.ts'
import { addToClass } from '#tenant-server/src/resources/classes/students.ts'
import { start } from '#tenant-server/src/server.ts'
import { buildFolder, root } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { caller, connect } from './support/schoolClients.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/**
 * All classes of a school answer a poll in the same moment. How long the slowest twentieth waits for its confirmation,
 * beside a server that only writes each answer to SQLite before it answers. It fails when an answer is lost.
 */

const CLASSES = 50
const STUDENTS = 30
/** Phones don't wait for each other, so the classes are spread over threads. */
const THREADS = 5
const ROUNDS = 5
const MOST_TIMES = 4
/**
 * In milliseconds, for each step anew, and also for the opening of all classes at the beginning.
 */
const LONGEST_WAIT = 60_000
const OPTIONS = ['A', 'B', 'C', 'D'].map((optionText) => ({ id: optionText, optionText }))

/** Its file is as safe from a power cut as the school's. */
const BARE = `
  const db = require('better-sqlite3')(process.argv[1])
  db.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; CREATE TABLE message (text)')
  const insert = db.prepare('INSERT INTO message VALUES (?)')
  const server = require('node:http').createServer(async (request, response) => {
    let text = ''
    for await (const piece of request) text += piece
    insert.run(text)
    response.end('{"data":{}}')
  })
  server.listen(0, '127.0.0.1', () => console.log('listens at http://localhost:' + server.address().port))`

/**
 * What a worker needs to play one class: the teacher's login, the code by which all join, and the
 * ids under which the students join.
 */
interface Section {
  login: string
  sessionCode: string
  studentIds: string[]
}

/**
 * Goes to a worker as its workerData, which is copied by structured clone, so it may hold plain
 * data but no functions or open connections.
 */
interface Share {
  schoolUrl: string
  bareUrl: string
  sections: Section[]
}

/**
 * Each is the name of a method on what openClass returns, since serveSteps calls the method that
 * the message names. A new step needs both.
 */
type Step = 'ask' | 'ours' | 'bare' | 'count'

await (isMainThread ? compare() : serveSteps(workerData))

async function compare() {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-school-'))
  const sections = await fillSchool(join(folder, 'school.sqlite'))
  const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--data', folder])
  const bare = await startServer(['--eval', BARE, join(folder, 'bare.sqlite')])
  const threads = Array.from({ length: THREADS }, (_, thread) => {
    // Deals the classes out in turn: with 50 classes and 5 threads, thread 0 gets classes 0, 5, 10
    // and so on to 45, which makes 300 students.
    const own = sections.filter((_, index) => index % THREADS === thread)
    return new Worker(join(root, 'scripts/run-typescript.mjs'), {
      argv: [import.meta.filename],
      workerData: { schoolUrl: school.url, bareUrl: bare.url, sections: own } satisfies Share,
    })
  })
  // Waits for one message from each thread. `once` wraps a message in an array, and the message is
  // itself a list, so two levels are flattened to get plain numbers. A thread that throws or stays
  // silent too long makes this reject.
  const results = async (): Promise<number[]> => {
    const signal = AbortSignal.timeout(LONGEST_WAIT)
    return (await Promise.all(threads.map((thread) => once(thread, 'message', { signal })))).flat(2)
  }
  // The listeners are attached in the same turn as the posting, so no answer can slip by. Steps
  // must not overlap, because a message doesn't say which step it answers.
  const take = (step: Step) => {
    for (const thread of threads) thread.postMessage(step)
    return results()
  }
  try {
    // The first message of each thread is empty and says that its classes are open. Without this
    // wait it would be taken for the answer to the first step.
    await results()
    const slowest = await inTurns(ROUNDS, {
      async ours() {
        await take('ask')
        const waits = await take('ours')
        // Two counts come from each class, so 100 numbers for 50 classes, and each must be 30. An
        // answer that the board was told of twice fails here as well.
        if ((await take('count')).some((count) => count !== STUDENTS)) throw new Error('Answers were lost.')
        return slowestTwentieth(waits)
      },
      bare: async () => slowestTwentieth(await take('bare')),
    })
    console.log(`All ${ROUNDS * CLASSES * STUDENTS} answers were stored and reached their teachers.`)
    const name = `The slowest twentieth of ${CLASSES} classes of ${STUDENTS}`
    report(name, { ours: median(slowest.ours), bare: median(slowest.bare) }, MOST_TIMES)
  } finally {
    // The workers go first: their listeners for messages would keep the process running, and their
    // clients are still connected to the servers.
    await Promise.all(threads.map((thread) => thread.terminate()))
    school.stop()
    bare.stop()
    // Both servers keep their databases in this folder, so it goes last, with further tries while
    // a file is still busy.
    await rm(folder, { recursive: true, force: true, maxRetries: 10 })
  }
}

function slowestTwentieth(waits: number[]): number {
  // Of 1500 waits it takes index 1425, the shortest of the slowest 75. An empty list would give
  // undefined in spite of the type.
  return waits.toSorted((a, b) => a - b)[Math.floor(0.95 * waits.length)]!
}

/** Each class has a teacher of its own, and students who join by their names on its list. */
async function fillSchool(file: string): Promise<Section[]> {
  const { db, close } = await start({ file })
  // Hashed once for all teachers, who share the password. Students get none, as they join by their
  // ids.
  const hash = await hashPassword(PASSWORD, 4)
  const add = (type: UserType, login: string, password: string | null) => {
    const id = newId()
    addUser(db, { id, login, type, firstName: login, lastName: '', password, termsAcceptedAt: Date.now() })
    return id
  }
  const addSection = (_: unknown, index: number) => {
    const [login, sessionCode] = [`teacher${index}`, `C${1000 + index}`]
    const fields = { title: sessionCode, rosterType: { id: ROSTER_TYPES.TEACHER }, ...yearFrom(Date.now()) }
    const classId = addClass(db, newId(), add('STAFF', login, hash), fields, sessionCode)
    const studentIds = Array.from({ length: STUDENTS }, (_, seat) => add('STUDENT', `student${index}.${seat}`, null))
    for (const studentId of studentIds) addToClass(db, classId, studentId)
    return { login, sessionCode, studentIds }
  }
  const sections = db.together(() => Array.from({ length: CLASSES }, addSection))
  // The file is let go before the measured server is started on its folder.
  await close()
  return sections
}

/** Opens a thread's classes and says so; then takes each step with all of them, and tells its figures. */
async function serveSteps(share: Share) {
  const classes = await Promise.all(share.sections.map((section) => openClass(share, section)))
  parentPort!.on('message', async (step: Step) => {
    parentPort!.postMessage((await Promise.all(classes.map((one) => one[step]()))).flat())
  })
  parentPort!.postMessage([])
}

async function openClass(share: Share, { login, sessionCode, studentIds }: Section) {
  const teacher = caller(share.schoolUrl)
  await teacher('login/submit', { userId: login, password: PASSWORD })
  const { collaborationToken } = await teacher('login/user')
  await teacher('session/start', { sessionCode })
  const joining = { userName: login, sessionCode, mode: 'presenter' }
  const { sessionToken, userToken } = await teacher('classroom/session/join', joining)
  const board = await connect(share.schoolUrl, { collaborationToken }, { userToken })
  let shown = 0
  board.registerHandler(`${sessionToken}.presenter`, ({ type }) => (shown += Number(type === TYPES.QUESTION_RESPONSE)))
  const students: Awaited<ReturnType<typeof attend>>[] = []
  // One after another within a class, while the classes of a thread open side by side.
  for (const studentId of studentIds) students.push(await attend(share, sessionCode, studentId))

  let pollId: string | undefined
  return {
    async ask() {
      // Set back before the poll starts, so that `count` sees the answers of this round alone.
      shown = 0
      // Called before the poll starts, because each student first sets up a new promise for the
      // question's id. Started later, the announcement could settle the old promise and the
      // student would wait in vain.
      const reading = Promise.all(students.map((student) => student.readQuestion()))
      const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.multiple.typeId }, activityOptions: OPTIONS }
      pollId = (await teacher('poll/startPollQuestion', { pollQuestion })).pollId
      await reading
      return []
    },
    ours: () => Promise.all(students.map((student) => student.ours())),
    bare: () => Promise.all(students.map((student) => student.bare())),
    /** The answers that are stored, and those that the board was told of. */
    async count() {
      await board.confirm()
      // `shown` is read after the stored answers have arrived, so events that come in meanwhile
      // still count.
      return [(await teacher<unknown[]>('poll/getPollResponses', { pollId })).length, shown]
    },
  }
}

/** A student's phone, which sends the same answer to either server and gives the milliseconds until its confirmation. */
async function attend({ schoolUrl, bareUrl }: Share, sessionCode: string, sourceSystemUserId: string) {
  const student = caller(schoolUrl)
  const joining = { userName: 'Student', sessionCode, sourceSystemUserId }
  const { sessionToken = '', userToken: from, collaborationToken } = await student('classroom/session/join', joining)
  const school = await connect(schoolUrl, { userToken: from, collaborationToken })
  let asked = withResolvers<string>()
  // Looks up `asked` when the event comes, and so settles the promise of the current round.
  school.registerHandler(sessionToken, ({ type, data }) => type === TYPES.QUESTION_START && asked.resolve(data.id))
  await school.confirm()

  let pollQuestionResponse: object | undefined
  // The answer is read at the time of the call, so one function serves every round. The bare
  // server gets the same path and stores whatever text it is sent.
  const answerAt = (ask: typeof student) => async () => {
    const before = performance.now()
    await ask('poll/sendPollResponse', { pollQuestionResponse })
    return performance.now() - before
  }
  return {
    async readQuestion() {
      asked = withResolvers()
      const { id: activityId } = await student('poll/findPollQuestion', { id: await asked.promise })
      // Prepared here, outside the measured time, with a new id for each round.
      pollQuestionResponse = { id: newId(), activityId, from, optionAnswers: [{ activityOptionId: 'B' }] }
    },
    ours: answerAt(student),
    bare: answerAt(caller(bareUrl)),
  }
}
