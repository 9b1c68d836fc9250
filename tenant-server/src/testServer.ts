/*
 * Runs the real server inside a test and hands out callers that talk to it over HTTP. The first
 * start seeds the demo school, and `copySchool` keeps its database and files in memory for later
 * starts in the same process. All callers of one server share its clock, which stands still until
 * `wait` moves it, but each keeps its own cookies. Servers and temporary folders register their
 * end with the running test, so they can only be made inside one.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { REQUEST_HEADERS } from '../contract/paths.ts'
import type { Envelope } from './http/envelope.ts'
import type { RoutePath } from './http/resource.ts'
import type { Content } from './resources/files/records.ts'
import { seedDemoSchool } from './seed/demoSchool.ts'
import { type RunningServer, type ServerOptions, start } from './server.ts'

export const PASSWORD = 'marble42'

export interface TestAnswer extends Envelope {
  status: number
}

/** Sends a request as one caller, who keeps the cookies that come back. */
export interface Ask {
  (request: RoutePath, body?: unknown, headers?: Record<string, string>): Promise<TestAnswer>
  /** For answers that are files. */
  download: (path: string, headers?: Record<string, string>) => Promise<Response>
  /** The cookies that it sends, for a request of another kind. */
  readCookies: () => string
}

export interface TestServer extends RunningServer {
  /** A caller who isn't signed in. */
  visitor: () => Ask
  signIn: (login: 'teacher' | 'teacher2' | 'admin' | 'publisher' | 'student1' | 'student2' | 'student3') => Promise<Ask>
  /** Lets time pass for the server. */
  wait: (milliseconds: number) => void
  now: () => number
  /** What the server told its operator. */
  told: string[]
}

interface SchoolCopy {
  store: Buffer
  files: [Content, Buffer][]
}

/** The demo school as the first test of a file has filled it, which takes ten times as long as to copy it. */
let filled: SchoolCopy | undefined

/** The real server with the demo school in memory. It ends with the test. */
export async function startTestServer(options: ServerOptions = {}): Promise<TestServer> {
  // Months count from zero, so this is 1 September 2026, 08:00 UTC.
  let now = Date.UTC(2026, 8, 1, 8)
  const told: string[] = []
  const common = { now: () => now, passwordCost: 4, write: (text: string) => told.push(text) }
  // The test's own options come last and so replace the common ones. Until a school has been
  // copied, `bytes` is undefined.
  const server = await start({ ...common, bytes: filled?.store, ...options })
  // Registered before the seeding, so that the server is closed even if that fails.
  onTestFinished(server.close)
  // The database copy holds no file contents, so a server started from it gets them written to its
  // own paths below. `??=` doesn't copy again once there is a copy.
  if (await seedDemoSchool({ ...server, now, password: PASSWORD, passwordCost: 4 })) filled ??= copySchool(server)
  else if (!options.file)
    for (const [content, bytes] of filled!.files) writeFileSync(server.files.pathOf(content), bytes)

  const visitor = (): Ask => {
    const cookies = new Map<string, string>()
    const readCookies = () => Array.from(cookies, ([name, value]) => `${name}=${value}`).join('; ')
    const send = async (method: string, path: string, body: unknown, headers: Record<string, string> = {}) => {
      // For a form, fetch must set the content type itself, since that carries the boundary
      // between the parts. A string goes out as it is, so a test can send broken JSON.
      const isForm = body instanceof FormData
      const response = await fetch(`${server.url}/fundara${path}`, {
        method,
        body: body === undefined || typeof body === 'string' || isForm ? body : JSON.stringify(body),
        headers: {
          ...(isForm ? {} : { 'Content-Type': 'application/json' }),
          ...(method === 'GET' ? {} : { [REQUEST_HEADERS.key]: generateHouseId() }),
          Cookie: readCookies(),
          ...headers,
        },
      })
      for (const cookie of response.headers.getSetCookie()) {
        // `a=1; Path=/` stores `1` under `a`, and `a=; Path=/` removes it. Attributes such as an
        // expiry are ignored.
        const [, name = '', value = ''] = /^([^=]+)=([^;]*)/.exec(cookie) ?? []
        if (value) cookies.set(name, value)
        else cookies.delete(name)
      }
      return response
    }
    const ask = async (request: RoutePath, body?: unknown, headers?: Record<string, string>) => {
      const [method = '', path = ''] = request.split(' ')
      const response = await send(method, path, body, headers)
      // An answer that isn't JSON makes this reject; `download` is for those.
      return { status: response.status, ...((await response.json()) as Envelope) }
    }
    const download: Ask['download'] = (path, headers) => send('GET', path, undefined, headers)
    return Object.assign(ask, { download, readCookies })
  }
  return {
    ...server,
    told,
    visitor,
    wait: (milliseconds) => {
      now += milliseconds
    },
    now: () => now,
    signIn: async (login) => {
      // Each sign-in is a new caller, so one login can have several sessions side by side.
      const ask = visitor()
      const answer = await ask('POST /login/submit', { userId: login, password: PASSWORD })
      if (answer.status !== 200) throw new Error(`${login} can't sign in: ${answer.errorMsgKeys}`)
      return ask
    },
  }
}

function copySchool({ db, files }: RunningServer): SchoolCopy {
  const file = join(temporaryFolder(), 'school.sqlite')
  // SQLite refuses to vacuum into a file that has content, hence the new folder.
  db.run('VACUUM INTO ?', file)
  // Several rows can share one content, which needs to be copied only once.
  const contents = db.all<Content>('SELECT DISTINCT hash, type FROM resource_file')
  return { store: readFileSync(file), files: contents.map((one) => [one, readFileSync(files.pathOf(one))]) }
}

/** It goes with the test. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'school-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 10 }))
  return folder
}

/** The body of an upload. */
export function formWith(content: Buffer | string, name: string, fields: Record<string, string> = {}): FormData {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(Buffer.from(content))]), name)
  for (const [field, value] of Object.entries(fields)) form.append(field, value)
  return form
}
