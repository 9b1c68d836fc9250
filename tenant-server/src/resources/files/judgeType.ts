import { open } from 'node:fs/promises'
import { extname } from 'node:path'
import { decodeUtf16 } from '../../csv/decodeUtf16.ts'

/** Older office files all begin alike, and so do texts: only their names tell them apart. */
const OLDER_OFFICE: Record<string, string> = {
  '.doc': 'application/msword',
  '.ppt': 'application/vnd.ms-powerpoint',
  '.xls': 'application/vnd.ms-excel',
}
const TEXTS: Record<string, string> = { '.csv': 'text/csv', '.json': 'application/json', '.vtt': 'text/vtt' }

/** Declarations and comments, which may stand before the first element. */
const PROLOGUE = /<\?[\s\S]*?\?>|<!--[\s\S]*?-->|<!doctype svg(?:[^>[]*\[[^\]]*\])?[^>]*>/gi

/** The media type of a file by what it holds. What its sender says of it proves nothing. */
export async function judgeType(path: string, name: string): Promise<string> {
  const ending = extname(name).toLowerCase()
  const text = await readTextStart(path)
  const start = text?.replace(PROLOGUE, '').trimStart() ?? ''
  if (/^<svg[\s>]/i.test(start)) return 'image/svg+xml'
  if (/^<(!doctype html|html|head|body|script)[\s>]/i.test(start)) return 'text/html'

  const { fileTypeFromFile } = await import('file-type')
  // A file that breaks off inside its own header is of no known type.
  const known = (await fileTypeFromFile(path).catch(() => undefined))?.mime
  if (known === 'application/x-cfb') return OLDER_OFFICE[ending] ?? known
  // A text may begin with the letters that mark a picture or a sound, such as "BM".
  const isByChance = text !== undefined && /^(image|audio|video)\//.test(known ?? '')
  if (known && !isByChance) return known
  return text === undefined ? 'application/octet-stream' : (TEXTS[ending] ?? 'text/plain')
}

/** The beginning of a file, unless it has signs that no text has. */
async function readTextStart(path: string): Promise<string | undefined> {
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(4096) })
    const bytes = buffer.subarray(0, bytesRead)
    const text = decodeUtf16(bytes) ?? bytes.toString()
    const isControl = (sign: string) => sign < '\t' || (sign > '\r' && sign < '\x1a')
    return [...text].some(isControl) ? undefined : text
  } finally {
    await file.close()
  }
}
