import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { sendFile } from './sendFile.ts'

/** Bytes that were made for this request, or a file on disk that never changes, with a tag that names its content. */
type FileSource = Buffer | Readable | { path: string; tag: string }

export interface FileOptions {
  /** What a browser calls the file when it saves it. */
  name?: string
  /** In the place of the usual ones. */
  headers?: Record<string, string>
  /** 200 by default. */
  status?: number
}

/** An answer that is a file, such as a picture or an export, in the place of the envelope. */
export class FileAnswer {
  private readonly type: string
  private readonly source: FileSource
  private readonly options: FileOptions

  constructor(type: string, source: FileSource, options: FileOptions = {}) {
    this.type = type
    this.source = source
    this.options = options
  }

  async send(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { source } = this
    const isMade = Buffer.isBuffer(source) || source instanceof Readable
    const headers = {
      'Content-Type': this.type,
      // A changed file gets a new id, and so a new address.
      'Cache-Control': isMade ? 'no-store' : 'private, max-age=31536000, immutable',
      // Browsers ask again once somebody else has signed in or nobody is: what one pupil saw is closed to the next.
      Vary: 'Origin, Cookie',
      'X-Content-Type-Options': 'nosniff',
      // Users upload files. Pages may show them, but opened by themselves they must not act as pages of the school.
      'Content-Disposition': attachment(this.options.name),
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      ...(isMade ? {} : { ETag: `"${source.tag}"` }),
      ...this.options.headers,
    }
    for (const [name, value] of Object.entries(headers)) response.setHeader(name, value)
    response.statusCode = this.options.status ?? 200
    if (Buffer.isBuffer(source)) response.end(source)
    else if (source instanceof Readable) await pipeline(source, response)
    else await sendFile(request, response, source.path)
  }
}

/** Sends the browser on to another address. */
export function redirectTo(address: string): FileAnswer {
  return new FileAnswer('text/plain', Buffer.alloc(0), { status: 302, headers: { Location: address } })
}

function attachment(name: string | undefined): string {
  if (!name) return 'attachment'
  const bytes = Array.from(Buffer.from(name.replace(/[/\\]/g, '-')), (byte) => {
    const sign = String.fromCharCode(byte)
    return /[\w.-]/.test(sign) ? sign : `%${byte.toString(16).padStart(2, '0').toUpperCase()}`
  })
  return `attachment; filename*=UTF-8''${bytes.join('')}`
}
