import { readFile, realpath, stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join } from 'node:path'
import { sharedAnswers } from '../http/HeldMemory.ts'
import { ENCODERS, type Encoding, listEncodings } from '../http/pack.ts'
import { sendFile } from '../http/sendFile.ts'

/** What is worth compressing, by its ending. */
const COMPRESSIBLE: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
}
/** Below this size a packet is sent either way. */
const WORTH_COMPRESSING = 1400

/** The bundler names these after their content, so that a changed one has another address. */
const ASSETS = 'assets/'

/** Serves the files of one folder; each is compressed once and kept until it changes. */
export class StaticFiles {
  private readonly folder: string
  private readonly earlier: readonly string[]
  private readonly packed = new Map<string, { tag: string; bytes: Promise<Buffer> }>()

  /** A page that was open while the school was updated still needs pieces of its own version, from the `earlier` folders. */
  constructor(folder: string, earlier: readonly string[] = []) {
    this.folder = folder
    this.earlier = earlier
  }

  /** Answers with the file at `path`, which is relative to the folder. False: there is none. */
  async serve(path: string, request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const name = safeName(path)
    if (name === undefined) return false
    const isAsset = name.startsWith(ASSETS)
    const found = await findFile(name, isAsset ? [this.folder, ...this.earlier] : [this.folder])
    if (!found) return false

    const { file } = found
    response.setHeader('X-Content-Type-Options', 'nosniff')
    response.setHeader('Cache-Control', isAsset ? 'public, max-age=31536000, immutable' : 'no-cache')
    const type = found.size > WORTH_COMPRESSING ? COMPRESSIBLE[extname(file).toLowerCase()] : undefined
    if (type) response.setHeader('Vary', 'Accept-Encoding')
    const [encoding] = listEncodings(request)
    if (!type || !encoding) {
      await sendFile(request, response, file)
      return true
    }
    const tag = `"${found.size.toString(36)}-${Math.floor(found.mtimeMs).toString(36)}-${encoding}"`
    response.setHeader('ETag', tag)
    if (request.headers['if-none-match'] === tag) {
      response.writeHead(304).end()
      return true
    }
    const bytes = await this.pack(file, tag, encoding)
    sharedAnswers.add(response)
    response.writeHead(200, { 'Content-Type': type, 'Content-Encoding': encoding, 'Content-Length': bytes.length })
    response.end(bytes)
    return true
  }

  private async pack(file: string, tag: string, encoding: Encoding): Promise<Buffer> {
    // Windows and macOS find a file in capitals, too: each spelling would take its time, and its memory for good.
    const key = `${encoding} ${await realpath(file)}`
    const known = this.packed.get(key)
    if (known?.tag === tag) return known.bytes
    const bytes = readFile(file).then(ENCODERS[encoding])
    this.packed.set(key, { tag, bytes })
    bytes.catch(() => this.packed.delete(key))
    return bytes
  }
}

async function findFile(name: string, folders: readonly string[]) {
  for (const folder of folders) {
    const file = join(folder, name)
    const found = await stat(file).catch(() => undefined)
    if (found?.isFile()) return { file, size: found.size, mtimeMs: found.mtimeMs }
  }
  return undefined
}

/** A path that stays inside the folder, or nothing. */
function safeName(path: string): string | undefined {
  try {
    const name = decodeURIComponent(path) || 'index.html'
    const inside = !name.split(/[/\\]/).includes('..') && !name.includes('\0')
    return inside ? name : undefined
  } catch {
    return undefined
  }
}
