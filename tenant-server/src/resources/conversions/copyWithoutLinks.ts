import { createWriteStream } from 'node:fs'
import type { PassThrough } from 'node:stream'
import { buffer, text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { gunzipSync } from 'node:zlib'
import { XMLParser } from 'fast-xml-parser'
import { ZipFile } from 'yazl'
import { openArchive, safeEntries } from '#common/files/openArchive.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { refusal } from '../../http/refusal.ts'

const RELATIONS = 'http://schemas.openxmlformats.org/package/2006/relationships'
/** Whoever reads the pages may follow these; LibreOffice itself has no way to the web. */
const OF_WEB = /^(https?|mailto|tel):/i

/** LibreOffice looks no further for what an SVG begins with. */
const LONGEST_START = 4096
const LONGEST_DRAWING = 100 * 1024 * 1024

const parser = new XMLParser({
  ignoreAttributes: false,
  attributeNamePrefix: '',
  removeNSPrefix: true,
  htmlEntities: true,
  isArray: (name) => name === 'Relationship',
})

/**
 * Copies an office file of the newer kind without its links to files: LibreOffice prints whatever they lead to on this
 * machine, such as a table that is shown as an object, or a picture in an SVG. All is packed anew, so that it finds nothing
 * else in there. For a process of its own.
 */
export async function copyWithoutLinks(from: string, to: string): Promise<void> {
  const archive = await openArchive(from).catch(refuse)
  const copy = new ZipFile()
  // The library's types tell less of it.
  const bytes = copy.outputStream as PassThrough
  copy.on('error', (error) => bytes.destroy(error))
  try {
    const parts = (await safeEntries(archive, from).catch(refuse)).filter(({ fileName }) => !fileName.endsWith('/'))
    // Each would be copied, while many may lie in the same place.
    if (parts.reduce((sum, { compressedSize }) => sum + compressedSize, 0) > archive.fileSize) refuse()
    for (const part of parts) {
      const open = () => archive.openReadStreamPromise(part)
      if (/\.rels$/i.test(part.fileName)) {
        copy.addBuffer(Buffer.from(withoutLinks(await text(await open()))), part.fileName)
      } else if (mayBeDrawing(await readStart(await open()))) {
        copy.addBuffer(withoutFiles(await buffer(await open())), part.fileName)
      } else {
        // Photos and films are no shorter when they are packed twice.
        const compressionLevel = part.compressedSize < 0.9 * part.uncompressedSize ? 1 : 0
        copy.addReadStreamLazy(part.fileName, { compressionLevel }, (give) => archive.openReadStream(part, give))
      }
    }
    copy.end()
    await pipeline(bytes, createWriteStream(to))
  } finally {
    archive.close()
  }
}

function refuse(): never {
  throw refusal(400, CONVERSION_KEYS.unreadable)
}

function withoutLinks(xml: string): string {
  const relations: Record<string, string>[] = parser.parse(xml).Relationships?.Relationship ?? []
  const written = relations.map(({ Target = '', ...rest }) => {
    const isInside = (rest.TargetMode ?? 'Internal') === 'Internal'
    const values = Object.entries({ ...rest, Target: isInside || OF_WEB.test(Target) ? Target : 'about:blank' })
    return `<Relationship ${values.map(([name, value]) => `${name}="${escapeHtml(value)}"`).join(' ')}/>`
  })
  return `<Relationships xmlns="${RELATIONS}">${written.join('')}</Relationships>`
}

/** Reads all of it, as the archive's reader can't break off. */
async function readStart(content: AsyncIterable<Buffer>): Promise<Buffer> {
  let start = Buffer.alloc(0)
  for await (const piece of content) if (start.length < LONGEST_START) start = Buffer.concat([start, piece])
  return start
}

/** Nothing of a damaged one, or of one without end. */
function unpack(bytes: Buffer): Buffer {
  try {
    return gunzipSync(bytes, { maxOutputLength: LONGEST_DRAWING })
  } catch {
    return Buffer.alloc(0)
  }
}

const isPacked = (bytes: Buffer) => bytes.readUInt16BE(0) === 0x1f8b

/** LibreOffice takes an SVG for one by its first letters, whatever it is called. */
const mayBeDrawing = (start: Buffer) =>
  start.length > 1 && (isPacked(start) || /<([\w.-]+:)?svg[\s>]|<!doctype/i.test(withoutZeros(start)))

const withoutZeros = (bytes: Buffer) => bytes.toString('latin1').replaceAll('\0', '')

/** An SVG keeps the pictures that lie in it, and gets none of those that it names. */
function withoutFiles(bytes: Buffer): Buffer {
  const content = isPacked(bytes) ? unpack(bytes) : bytes
  if (content.length > 0 && !mayBeDrawing(content)) return bytes
  const svg = content.toString('latin1')
  // In another encoding, names may be spelt in any way.
  if (svg.includes('\0') || /encoding\s*=\s*["'](?!utf-8|us-ascii|iso-8859|windows-125)/i.test(svg))
    return Buffer.alloc(0)
  return Buffer.from(svg.replace(/href(?=\s+CDATA|\s*=\s*["'](?!data:|#))/gi, 'none'), 'latin1')
}
