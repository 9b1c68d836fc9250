import { createHash } from 'node:crypto'
import { rm } from 'node:fs/promises'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

interface LaterStart {
  args: string[]
  workingFolder: string
}

/**
 * Claims the data folder for this process. When another one holds it, that one is told of this start, and nothing is
 * returned; the place of one that has died is taken over.
 */
export async function claimInstance(
  dataFolder: string,
  start: LaterStart,
  onLater: (start: LaterStart) => void,
): Promise<Server | undefined> {
  const address = instanceAddress(dataFolder)
  for (;;) {
    const server = await listen(address, onLater)
    if (server) return server
    if (await tell(address, start)) return undefined
    await rm(address, { force: true })
  }
}

function listen(address: string, onLater: (start: LaterStart) => void): Promise<Server | undefined> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => {
      let text = ''
      socket.setEncoding('utf8')
      socket.on('data', (piece) => (text += piece))
      socket.on('error', (error) => console.error('singleInstance -> socket', error))
      socket.on('end', () => {
        socket.end('taken')
        if (text) onLater(JSON.parse(text))
      })
    })
    server.on('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error),
    )
    server.listen(address, () => resolve(server))
  })
}

/** Whether somebody was there to hear it. */
function tell(address: string, start: LaterStart): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => socket.end(JSON.stringify(start)))
    socket.on('data', () => resolve(true))
    socket.on('error', () => resolve(false))
    socket.on('close', () => resolve(false))
  })
}

/** A local socket in the data folder; on Windows a pipe named after it. */
function instanceAddress(dataFolder: string): string {
  const name = createHash('sha256').update(dataFolder).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\orvanta-${name}`
  const inFolder = join(dataFolder, 'instance.sock')
  // The system takes only short addresses for sockets.
  return Buffer.byteLength(inFolder) < 100 ? inFolder : join(tmpdir(), `orvanta-${name}.sock`)
}
