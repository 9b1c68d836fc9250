import { once } from 'node:events'
import { join } from 'node:path'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { packText } from '#tenant-server/src/codec/packText.ts'
import { buildFolder, root } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { caller, connect } from './support/schoolClients.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/**
 * How long a card that the teacher sends takes to the last of a class of learners, beside a class of one. Phones don't
 * wait for each other to read a message, so the learners are spread over threads.
 */

const CLASS = 30
const PER_THREAD = 6
const ROUNDS = 200
const TEXTS = Array.from({ length: 8 }, () => ({ type: 'text', blob: { content: 'Angles. '.repeat(20) } }))

/** Milliseconds, on a clock that all threads share. */
const now = () => Number(process.hrtime.bigint()) / 1e6

await (isMainThread ? compare() : attend(workerData))

async function compare() {
  const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
  try {
    const [many, one] = [await openClass(school.url, 'teacher', CLASS), await openClass(school.url, 'teacher2', 1)]
    for (const form of ['by its id', 'whole'] as const) {
      const measure = () => inTurns(ROUNDS, { ours: many[form], bare: one[form] })
      // The first rounds are for the compilers.
      await measure()
      const { ours, bare } = await measure()
      report(`A card ${form} to ${CLASS} learners, beside one`, { ours: median(ours), bare: median(bare) }, 3)
    }
    many.close()
    one.close()
  } finally {
    school.stop()
  }
}

/** Has the two ways in which a presenter sends a card. Each answers with the time until the last learner had it. */
async function openClass(url: string, login: string, size: number) {
  const teacher = caller(url)
  await teacher('login/submit', { userId: login, password: PASSWORD })
  const { collaborationToken } = await teacher('login/user')
  const { sessionCode } = await teacher('session/start', await teacher('session/create'))
  const { sessionToken, userToken } = await teacher('classroom/session/join', {
    userName: login,
    sessionCode,
    mode: 'presenter',
  })
  const presenter = await connect(url, { collaborationToken }, { userToken })
  const card = { id: `${login}-card`, type: 'TEACHER', components: TEXTS }
  await teacher('lesson/saveLesson', { id: `${login}-lesson`, cards: [card] })

  const threads: Worker[] = []
  for (let first = 0; first < size; first += PER_THREAD) {
    const names = Array.from({ length: Math.min(PER_THREAD, size - first) }, (_, index) => `Learner ${first + index}`)
    const thread = new Worker(join(root, 'scripts/run-typescript.mjs'), {
      argv: [import.meta.filename],
      workerData: { url, sessionCode, names },
    })
    threads.push(thread)
    await once(thread, 'message')
  }
  const sending = (body: object) => async () => {
    const arrivals = threads.map(async (thread): Promise<number> => (await once(thread, 'message'))[0])
    const start = now()
    presenter.publish(`${sessionToken}.learner`, { type: 'showCard', ...body })
    return Math.max(...(await Promise.all(arrivals))) - start
  }
  return {
    'by its id': sending({ uncompressed: true, data: { id: card.id, slim: true } }),
    whole: sending({ data: packText(JSON.stringify(card)) }),
    close() {
      presenter.close()
      for (const thread of threads) void thread.terminate()
    },
  }
}

/** Joins some learners and says so; then tells for each card when the last of them had it. */
async function attend({ url, sessionCode, names }: { url: string; sessionCode: string; names: string[] }) {
  let heard = 0
  for (const userName of names) {
    const joining = { userName, sessionCode }
    const { sessionToken, ...proof } = await caller(url)('classroom/session/join', joining)
    const bus = await connect(url, proof)
    bus.registerHandler(`${sessionToken}.learner`, () => ++heard % names.length === 0 && parentPort!.postMessage(now()))
    await bus.confirm()
  }
  parentPort!.postMessage('joined')
}
