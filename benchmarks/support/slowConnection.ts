import { connect, createServer, type Server, type Socket } from 'node:net'

/** A way to the server at `url` on which what is sent and what is answered take half of `trip` milliseconds each. */
export function slowConnection(url: string, trip: number): Server {
  return createServer((client) => {
    const server = connect(Number(new URL(url).port), '127.0.0.1')
    passOn(client, server, trip / 2)
    passOn(server, client, trip / 2)
  })
}

function passOn(from: Socket, to: Socket, delay: number): void {
  from.on('data', (bytes) => setTimeout(() => to.write(bytes), delay))
  from.on('end', () => setTimeout(() => to.end(), delay))
  from.on('error', () => to.destroy())
}
