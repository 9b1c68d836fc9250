import { randomBytes, randomInt } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { promisify } from 'node:util'
import { brotliCompress, brotliCompressSync, constants, gzip, gzipSync } from 'node:zlib'

/** From 7 on, each file costs up to fifty times the work, for a fiftieth less to send. */
const QUALITY = { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }

/** So many bytes are packed before another thread has heard of them. */
const FEW = 32_000

/** The more is done beside the one thread. */
export const ENCODERS = {
  br: (bytes: Buffer) =>
    bytes.length > FEW ? promisify(brotliCompress)(bytes, QUALITY) : brotliCompressSync(bytes, QUALITY),
  gzip: (bytes: Buffer) => (bytes.length > FEW ? promisify(gzip)(bytes) : gzipSync(bytes)),
}
export type Encoding = keyof typeof ENCODERS

/** What its sender takes, the shortest first. */
export function listEncodings({ headers }: IncomingMessage): Encoding[] {
  const names = String(headers['accept-encoding'] ?? '')
    .split(',')
    .map((entry) => entry.split(';')[0]?.trim())
  return (['br', 'gzip'] as const).filter((encoding) => names.includes(encoding))
}

/** The text of an answer, compressed if its reader knows how. */
export async function pack(request: IncomingMessage, text: string) {
  const [encoding] = listEncodings(request)
  if (!encoding) return { bytes: Buffer.from(text), headers: {} }
  const bytes = await ENCODERS[encoding](Buffer.from(text + blurLength()))
  return { bytes, headers: { 'Content-Encoding': encoding } }
}

/**
 * White space for the end of a packed answer. A text packs shorter if a secret in it also stands in what somebody has typed,
 * so the exact length would tell a listener on the line who has guessed it.
 */
export function blurLength(): string {
  return Array.from(randomBytes(randomInt(200)), (byte) => ' \t\r\n'[byte % 4]).join('')
}
