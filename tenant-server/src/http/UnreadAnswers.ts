import type { ServerResponse } from 'node:http'
import type { Socket } from 'node:net'

/** Bytes. At the bell a whole school reads less at once. */
const MOST = 400 * 1024 ** 2

/** The long answers that wait for their readers. A script that asks for many and reads none would fill the memory. */
export class UnreadAnswers {
  /** The bytes of each connection, the one that has waited longest first. */
  private readonly waiting = new Map<Socket, number>()
  private readonly known = new WeakSet<Socket>()

  add(response: ServerResponse, size: number): void {
    const { socket } = response.req
    if (socket.destroyed) return
    if (!this.known.has(socket)) socket.once('close', () => this.waiting.delete(socket))
    this.known.add(socket)
    this.count(socket, size)
    response.once('finish', () => this.count(socket, -size))
    let sum = 0
    for (const bytes of this.waiting.values()) sum += bytes
    for (const [reader, bytes] of this.waiting) {
      if (sum <= MOST) return
      sum -= bytes
      this.waiting.delete(reader)
      reader.destroy()
    }
  }

  private count(socket: Socket, change: number): void {
    const bytes = (this.waiting.get(socket) ?? 0) + change
    if (bytes > 0) this.waiting.set(socket, bytes)
    else this.waiting.delete(socket)
  }
}
