import { join } from 'node:path'
import { EventBus } from '#foundation/collab/EventBus.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '#tenant-server/contract/paths.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { report, timeInTurns } from './support/compare.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** How long a card that the teacher sends takes to the last of a class of learners, beside a class of one. */

const CLASS = 30
const ROUNDS = 200
const CARD = {
  id: 'card',
  components: Array.from({ length: 8 }, (_, id) => ({ id, blob: { text: 'Angles. '.repeat(20) } })),
}

const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
const buses: EventBus[] = []
try {
  const [toClass, toOne] = [await openClass('teacher', CLASS), await openClass('teacher2', 1)]
  // The first rounds are for the compilers.
  await timeInTurns(ROUNDS, toClass, toOne)
  report(`A card to ${CLASS} learners, beside one`, await timeInTurns(ROUNDS, toClass, toOne), 3)
} finally {
  for (const bus of buses) bus.close()
  school.stop()
}

/** Answers with a way to send the card, which resolves when the last learner has it. */
async function openClass(login: string, size: number): Promise<() => Promise<void>> {
  const teacher = caller()
  await teacher('login/submit', { userId: login, password: PASSWORD })
  const { collaborationToken } = await teacher('login/user')
  const { sessionCode } = await teacher('session/start', await teacher('session/create'))
  const { sessionToken, userToken } = await teacher('classroom/session/join', {
    userName: login,
    sessionCode,
    mode: 'presenter',
  })
  const address = `${sessionToken}.learner`
  const presenter = await connect({ collaborationToken }, { userToken })
  let missing = 0
  let allHaveIt = () => {}
  for (let index = 0; index < size; index++) {
    const joined = await caller()('classroom/session/join', { userName: `Learner ${index}`, sessionCode })
    const learner = await connect({ userToken: joined.userToken })
    learner.registerHandler(address, () => --missing === 0 && allHaveIt())
    await learner.confirm()
  }
  return () =>
    new Promise((resolve) => {
      missing = size
      allHaveIt = resolve
      presenter.publish(address, { type: 'showCard', uncompressed: true, data: CARD })
    })
}

function caller() {
  let cookie = ''
  return async (path: string, body: object = {}) => {
    const headers = { 'Content-Type': 'application/json', Cookie: cookie }
    const response = await fetch(`${school.url}/fundara/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    })
    cookie ||= response.headers.getSetCookie()[0]?.split(';')[0] ?? ''
    return ((await response.json()) as { data: Record<string, string> }).data
  }
}

async function connect(...proofs: object[]): Promise<EventBus> {
  const bus = new EventBus(`${school.url}${COLLABORATION_ROOT}${EVENT_BUS.path}`, { transports: ['websocket'] })
  buses.push(bus)
  await new Promise<unknown>((resolve) => {
    bus.onopen = resolve
  })
  for (const proof of proofs) bus.send(EVENT_BUS.login, proof)
  return bus
}
