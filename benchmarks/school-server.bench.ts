import { scrypt } from 'node:crypto'
import { once } from 'node:events'
import { connect } from 'node:net'
import { join } from 'node:path'
import { buildFolder } from '../scripts/folders.mjs'
import { report } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** How fast the school's server signs people in and says who they are, beside a server that only echoes JSON. */

const SECONDS = 3
const AT_ONCE = 16

const BARE = `
  const server = require('node:http').createServer((request, response) => {
    let text = ''
    request.setEncoding('utf8').on('data', (piece) => (text += piece)).on('end', () => {
      response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(JSON.parse(text)))
    })
  })
  server.listen(0, '127.0.0.1', () => console.log('listens at http://127.0.0.1:' + server.address().port))`

interface Request {
  port: number
  bytes: Buffer
}

const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
const bare = await startServer(['--eval', BARE])
try {
  const credentials = { userId: 'teacher', password: PASSWORD }
  const signIn = post(`${school.url}/fundara/login/submit`, credentials)
  const cookie = cookiesOf(
    await fetch(`${school.url}/fundara/login/submit`, { method: 'POST', body: JSON.stringify(credentials) }),
  )

  const echo = await measure(post(bare.url, credentials))
  const user = await measure(post(`${school.url}/fundara/login/user`, {}, cookie))
  const signIns = await measure(signIn)
  const hashes = await hashesPerSecond()

  report('login/user, beside an echo of JSON', { ours: 1000 / user, bare: 1000 / echo })
  report('login/submit, beside hashing the password', { ours: 1000 / signIns, bare: 1000 / hashes })
} finally {
  school.stop()
  bare.stop()
}

/** A request as it goes over the wire, so that the measuring costs little beside what it measures. */
function post(url: string, body: object, cookie = ''): Request {
  const { host, port, pathname } = new URL(url)
  const text = JSON.stringify(body)
  const head = [
    `POST ${pathname} HTTP/1.1`,
    `Host: ${host}`,
    'Content-Type: application/json',
    `Content-Length: ${text.length}`,
    `Cookie: ${cookie}`,
  ]
  return { port: Number(port), bytes: Buffer.from(`${head.join('\r\n')}\r\n\r\n${text}`) }
}

/** How often a second the request is answered when several clients repeat it. */
async function measure({ port, bytes }: Request): Promise<number> {
  let done = 0
  const start = performance.now()
  await Promise.all(
    Array.from({ length: AT_ONCE }, async () => {
      const socket = connect(port, '127.0.0.1').setNoDelay()
      await once(socket, 'connect')
      while (performance.now() - start < SECONDS * 1000) {
        socket.write(bytes)
        // These answers are so small that each comes in one piece.
        const [piece] = await once(socket, 'data')
        if (!String(piece).startsWith('HTTP/1.1 200')) throw new Error(String(piece))
        done += 1
      }
      socket.destroy()
    }),
  )
  return (done * 1000) / (performance.now() - start)
}

/** What the server does to a password, as often as Node.js can at once. */
async function hashesPerSecond() {
  const start = performance.now()
  let done = 0
  await Promise.all(
    Array.from({ length: AT_ONCE }, async () => {
      while (performance.now() - start < SECONDS * 1000) {
        await hash()
        done += 1
      }
    }),
  )
  return (done * 1000) / (performance.now() - start)
}

function hash() {
  const options = { N: 2 ** 14, r: 8, p: 5, maxmem: 2 ** 26 }
  return new Promise((resolve, reject) => {
    scrypt(PASSWORD, 'salt', 32, options, (error, key) => (error ? reject(error) : resolve(key)))
  })
}
