import { join } from 'node:path'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { EventBus } from '#foundation/collab/EventBus.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '#tenant-server/contract/paths.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { report, timeInTurns } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/**
 * How long a teacher's message takes until the last of 500 connections has it, beside a server that only repeats the
 * same bytes to as many connections; and whether messages leave memory behind.
 */

const CLASS = 500
const ROUNDS = 60
const MESSAGES = 100_000
const AT_ONCE = 100
const MOST_GROWTH = 2

const BARE = `
  const server = require('node:http').createServer()
  const all = new Set()
  require('sockjs').createServer({ prefix: '/eventbus', log() {} }).on('connection', (connection) => {
    all.add(connection)
    connection.on('close', () => all.delete(connection))
    connection.on('data', (text) => {
      if (text.includes('"body"')) for (const each of all) each.write(text)
    })
  }).installHandlers(server)
  server.listen(0, '127.0.0.1', () => console.log('listens at http://localhost:' + server.address().port))`

await compareSpeed()
await watchMemory()

async function compareSpeed() {
  const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
  const bare = await startServer(['--eval', BARE])
  try {
    const { address, proofs } = await startClass(school.url)
    const ours = await connect(busOf(school.url), address, CLASS, proofs)
    const theirs = await connect(`${bare.url}/eventbus`, address, CLASS)
    const text = 'Exterior angles. '.repeat(100)
    const publish = (page: Page, body: object) => page.untilHeard(1, (bus) => bus.publish(address, body))
    const { body } = JSON.parse(await publish(ours, { type: 'resume', uncompressed: true, data: { text } }))
    const inTurns = () =>
      timeInTurns(
        ROUNDS,
        () => publish(ours, body),
        () => publish(theirs, body),
      )
    // The first rounds are for the compilers.
    await inTurns()
    report(`One message to ${CLASS} connections`, await inTurns(), 1.5)
    ours.close()
    theirs.close()
  } finally {
    school.stop()
    bare.stop()
  }
}

/** Server and page share this process, so that it counts what either keeps. */
async function watchMemory() {
  const school = await start({ passwordCost: 4 })
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  const { address, proofs } = await startClass(school.url)
  const page = await connect(busOf(school.url), address, 2, proofs)
  const send = async (count: number) => {
    for (let sent = 0; sent < count; sent += AT_ONCE) {
      await page.untilHeard(AT_ONCE, (bus) => {
        for (let index = 0; index < AT_ONCE; index++) bus.publish(address, { type: 'resume', data: sent + index })
      })
    }
  }
  await send(MESSAGES / 5)
  const before = readHeap()
  await send(MESSAGES)
  const growth = readHeap() - before
  console.log(`Left in memory by ${MESSAGES} messages: ${growth.toFixed(2)} MB, at most ${MOST_GROWTH}`)
  if (growth > MOST_GROWTH) process.exitCode = 1
  page.close()
  await school.close()
}

function busOf(url: string): string {
  return `${url}${COLLABORATION_ROOT}${EVENT_BUS.path}`
}

/** The demo teacher's running class: the address that all listen at, and what lets a connection speak there. */
async function startClass(url: string) {
  let cookie = ''
  const ask = async (path: string, body: object = {}) => {
    const headers = { 'Content-Type': 'application/json', Cookie: cookie }
    const response = await fetch(`${url}/fundara/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
    cookie = cookiesOf(response) || cookie
    return ((await response.json()) as { data: Record<string, string> }).data
  }
  await ask('login/submit', { userId: 'teacher', password: PASSWORD })
  const { collaborationToken } = await ask('login/user')
  await ask('session/start', { sessionCode: 'MATH5' })
  const joining = { userName: 'SessionJoin', sessionCode: 'MATH5', mode: 'presenter' }
  const { sessionToken = '', userToken } = await ask('classroom/session/join', joining)
  return { address: sessionToken, proofs: [{ collaborationToken }, { userToken }] }
}

type Page = Awaited<ReturnType<typeof connect>>

/** Connections that all listen at one address. */
async function connect(url: string, address: string, count: number, proofs: object[] = []) {
  let missing = 0
  let allHeard = (_frame: string) => {}
  const hear = (_body: unknown, _reply: unknown, frame: string) => {
    missing -= 1
    if (missing === 0) allHeard(frame)
  }
  const buses: EventBus[] = []
  for (let index = 0; index < count; index++) {
    const bus = new EventBus(url, { transports: ['websocket'] })
    await new Promise<unknown>((resolve) => {
      bus.onopen = resolve
    })
    for (const proof of proofs) bus.send(EVENT_BUS.login, proof)
    bus.registerHandler(address, hear)
    buses.push(bus)
  }
  // The bare server repeats everything from the first moment on, and answers nothing.
  if (proofs.length > 0) await Promise.all(buses.map((bus) => bus.confirm()))
  return {
    /** Resolves with the last frame once every connection has heard that many messages. */
    untilHeard: (messages: number, send: (bus: EventBus) => void) =>
      new Promise<string>((resolve) => {
        missing = messages * count
        allHeard = resolve
        send(buses[0]!)
      }),
    close: () => {
      for (const bus of buses) bus.close()
    },
  }
}

/** Megabytes in use once everything that nobody needs is gone. */
function readHeap(): number {
  setFlagsFromString('--expose-gc')
  runInNewContext('gc')()
  return process.memoryUsage().heapUsed / 1e6
}
