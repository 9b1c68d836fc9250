import { randomUUID } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { REST_ROOT } from '../contract/paths.ts'
import { Gateway } from './http/Gateway.ts'
import { Log } from './Log.ts'
import { resources } from './resources/index.ts'
import { Store } from './store/Store.ts'

export interface ServerOptions {
  /** The SQLite file with the school's data; without it the data last as long as the server. */
  file?: string
  /** 0 or nothing: any free port. */
  port?: number
  now?: () => number
  newId?: () => string
  /** Milliseconds without a request after which a session ends. */
  sessionIdle?: number
  /** The power of two that scrypt takes as the cost of a password. */
  passwordCost?: number
  /** Other origins whose pages may call, such as the bundler's development server. */
  allowedOrigins?: readonly string[]
  /** Takes what the operator should read. */
  write?: (text: string) => void
}

export interface RunningServer {
  url: string
  db: Store
  close: () => Promise<void>
}

/** Starts a school's back-end on this machine. */
export async function start(options: ServerOptions = {}): Promise<RunningServer> {
  const { now = Date.now, newId = newHouseId, write = console.log } = options
  const db = new Store(options.file)
  const log = new Log(write)
  const gateway = new Gateway({
    resources,
    db,
    log,
    now,
    newId,
    settings: { sessionIdle: options.sessionIdle ?? 30 * 60_000, passwordCost: options.passwordCost ?? 16 },
    allowedOrigins: options.allowedOrigins ?? [],
  })
  const server = createServer((request, response) => void handle(request, response))

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.url?.startsWith(`${REST_ROOT}/`)) return gateway.handle(request, response)
    response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found')
  }

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(options.port ?? 0, '127.0.0.1', resolve)
  })
  const { port } = server.address() as AddressInfo
  return {
    url: `http://localhost:${port}`,
    db,
    close: async () => {
      const closed = new Promise((resolve) => server.close(resolve))
      server.closeAllConnections()
      await closed
      db.close()
    },
  }
}

/** 32 hexadecimal digits, the form of every id in the school's data. */
function newHouseId(): string {
  return randomUUID().replaceAll('-', '')
}
