import { createHash, randomBytes } from 'node:crypto'
import { rename, rm } from 'node:fs/promises'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** The address of a socket that only this computer's programs reach: a file in the folder, on Windows a pipe named after it. */
export function socketAddress(folder: string, name: string): string {
  const unique = createHash('sha256').update(folder).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\orvanta-${name}-${unique}`
  const inFolder = join(folder, `${name}.sock`)
  // The system takes only short addresses for sockets.
  return Buffer.byteLength(inFolder) < 100 ? inFolder : join(tmpdir(), `orvanta-${name}-${unique}.sock`)
}

/** Answers one question a connection. Nothing is returned when another process listens there already. */
export async function listenAt(
  address: string,
  answer: (question: string) => string | Promise<string>,
): Promise<Server | undefined> {
  for (;;) {
    const server = await listen(address, answer)
    if (server) return server
    if ((await ask(address, '')) !== undefined) return undefined
    // Its owner has died without clearing it away. What is moved aside is asked again, for another start may have
    // taken the place in this very moment.
    const aside = `${address}.${randomBytes(3).toString('hex')}`
    try {
      await rename(address, aside)
    } catch (error) {
      // It has gone by itself, as pipes on Windows do.
      if (process.platform === 'win32' || (error as NodeJS.ErrnoException).code === 'ENOENT') continue
      throw error
    }
    if ((await ask(aside, '')) !== undefined) {
      await rename(aside, address)
      return undefined
    }
    await rm(aside, { force: true })
  }
}

/** The answer, or nothing when nobody listens. */
export function ask(address: string, question: string): Promise<string | undefined> {
  return new Promise((resolve) => {
    let answer = ''
    const socket = connect(address, () => socket.end(question))
    socket.setEncoding('utf8')
    socket.on('data', (piece) => (answer += piece))
    socket.on('end', () => resolve(answer))
    socket.on('error', () => resolve(undefined))
  })
}

function listen(address: string, answer: (question: string) => string | Promise<string>): Promise<Server | undefined> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => {
      let question = ''
      socket.setEncoding('utf8')
      socket.on('data', (piece) => (question += piece))
      socket.on('end', async () => {
        try {
          socket.end(question === '' ? '' : await answer(question))
        } catch (error) {
          // Any program of the user's may ask, and in any words.
          console.error('localSocket -> answer', error)
          socket.end()
        }
      })
      socket.on('error', (error) => console.error('localSocket -> listen', error))
    })
    server.on('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error),
    )
    server.listen(address, () => resolve(server))
  })
}
