import { IncomingMessage } from 'node:http'

/** Pieces of a body, and the bytes that so many have at least. Each is a packet, which has some hundred. */
const PIECES = 1000
const LEAST = 32_000

/**
 * A request that ends its connection when its body comes in crumbs. Each waits in memory as a piece of its own, which takes a
 * hundred times its bytes: a few hundred such bodies would end the server.
 */
export class WatchedRequest extends IncomingMessage {
  private pieces = 0
  private bytes = 0

  /** Node.js would make a request of each that stands in the same packet, also once their connection has ended. */
  get upgrade(): boolean {
    return this.isUpgrade || this.socket?.destroyed === true
  }

  set upgrade(is: boolean) {
    this.isUpgrade = is
  }

  declare private isUpgrade: boolean

  override push(piece: Buffer | null, encoding?: BufferEncoding): boolean {
    this.pieces += 1
    this.bytes += piece?.length ?? 0
    if (this.pieces === PIECES) {
      if (this.bytes < LEAST) this.socket.destroy()
      this.pieces = 0
      this.bytes = 0
    }
    if (!this.socket.destroyed) return super.push(piece, encoding)
    // Whoever reads it would wait for ever: of a request that counts as an upgrade, Node.js tells no end of its connection.
    this.destroy(Object.assign(new Error('aborted'), { code: 'ECONNRESET' }))
    return false
  }
}
