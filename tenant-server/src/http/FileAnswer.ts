import type { ServerResponse } from 'node:http'

/** An answer that is a file, such as a picture, in the place of the envelope. */
export class FileAnswer {
  private readonly type: string
  private readonly bytes: Buffer

  constructor(type: string, bytes: Buffer) {
    this.type = type
    this.bytes = bytes
  }

  send(response: ServerResponse): void {
    response.writeHead(200, {
      'Content-Type': this.type,
      'Content-Length': this.bytes.length,
      // A changed file gets a new id, and so a new address.
      'Cache-Control': 'private, max-age=31536000, immutable',
      'X-Content-Type-Options': 'nosniff',
      // Users upload files. Pages may show them, but opened by themselves they must not act as pages of the school.
      'Content-Disposition': 'attachment',
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
    })
    response.end(this.bytes)
  }
}
