import { createHash } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { PassThrough } from 'node:stream'
import { buffer, text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { gunzipSync } from 'node:zlib'
import { XMLParser } from 'fast-xml-parser'
import { fromBufferPromise, type ZipFile as OpenArchive } from 'yauzl'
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
/** An archive is told by its end: before it, anything may stand. */
const END_OF_ARCHIVE = Buffer.from('PK\x05\x06')
/** Each of its parts begins so. One photo in 65,000 ends like an archive by chance, and hardly any has both. */
const PART_OF_ARCHIVE = Buffer.from('PK\x03\x04')
/** In bytes, without and with a comment. */
const [LENGTH_OF_END, LONGEST_END] = [22, 2 ** 16 + 22]
/** Also an SVG in an address would be drawn with the files that it names. */
const LINK = /href(?=\s+CDATA|\s*=\s*["'](?!data:[\w/+-]*;base64,\s*(?:iVBORw0KGgo|\/9j\/|R0lGOD)|#))/gi
const NOTHING = Buffer.alloc(0)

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
  const archive = await openArchive(from)
    .catch(() => openWithoutRest(from))
    .catch(refuse)
  try {
    await pipeline(await packAnew(archive), createWriteStream(to))
  } finally {
    archive.close()
  }
}

/** Some websites add a line to each file that they give. Office programs don't mind. */
async function openWithoutRest(path: string): Promise<OpenArchive> {
  const bytes = await readFile(path)
  const end = bytes.lastIndexOf(END_OF_ARCHIVE)
  return fromBufferPromise(bytes.subarray(0, end + LENGTH_OF_END), { lazyEntries: true })
}

async function packAnew(archive: OpenArchive, isWithin = false): Promise<PassThrough> {
  const copy = new ZipFile()
  // The library's types tell less of it.
  const bytes = copy.outputStream as PassThrough
  copy.on('error', (error) => bytes.destroy(error))
  const parts = (await safeEntries(archive, '').catch(refuse)).filter(({ fileName }) => !fileName.endsWith('/'))
  // Each would be copied, while many may lie in the same place.
  if (parts.reduce((sum, { compressedSize }) => sum + compressedSize, 0) > archive.fileSize) refuse()
  for (const part of parts) {
    const open = () => archive.openReadStreamPromise(part)
    const { start, end, hasParts } = await readThrough(await open())
    if (/\.rels$/i.test(part.fileName)) {
      copy.addBuffer(Buffer.from(withoutLinks(await text(await open()))), part.fileName)
    } else if (hasParts && end.includes(END_OF_ARCHIVE)) {
      copy.addBuffer(isWithin ? NOTHING : await cleanWithin(await buffer(await open())), part.fileName)
    } else if (mayBeDrawing(start)) {
      copy.addBuffer(withoutFiles(await buffer(await open())), part.fileName)
    } else {
      // Photos and films are no shorter when they are packed twice.
      const compressionLevel = part.compressedSize < 0.9 * part.uncompressedSize ? 1 : 0
      copy.addReadStreamLazy(part.fileName, { compressionLevel }, (give) => archive.openReadStream(part, give))
    }
  }
  copy.end()
  return bytes
}

/** A document may hold others, and prints their text in its own. What no honest program has packed is left out. */
async function cleanWithin(document: Buffer): Promise<Buffer> {
  try {
    return await buffer(await packAnew(await fromBufferPromise(document, { lazyEntries: true }), true))
  } catch {
    return NOTHING
  }
}

function refuse(): never {
  throw refusal(400, CONVERSION_KEYS.unreadable)
}

function withoutLinks(xml: string): string {
  const relations: Record<string, string>[] = parser.parse(xml).Relationships?.Relationship ?? []
  const written = relations.map(({ Target = '', ...rest }) => {
    const isInside = (rest.TargetMode ?? 'Internal') === 'Internal'
    const values = Object.entries({ ...rest, Target: isInside || OF_WEB.test(Target) ? Target : nowhere(Target) })
    return `<Relationship ${values.map(([name, value]) => `${name}="${escapeHtml(value)}"`).join(' ')}/>`
  })
  return `<Relationships xmlns="${RELATIONS}">${written.join('')}</Relationships>`
}

/** A table keeps what it has last read of each other file, by its address: under a common one they would get each other's. */
const nowhere = (address: string) => `about:blank?${createHash('sha256').update(address).digest('hex')}`

/** Reads all of it, as the archive's reader can't break off. */
async function readThrough(content: AsyncIterable<Buffer>) {
  let [start, end, hasParts] = [NOTHING, NOTHING, false]
  for await (const piece of content) {
    if (start.length < LONGEST_START) start = Buffer.concat([start, piece])
    const latest = Buffer.concat([end, piece])
    hasParts ||= latest.includes(PART_OF_ARCHIVE)
    end = latest.subarray(-LONGEST_END)
  }
  return { start, end, hasParts }
}

/** Nothing of a damaged one, or of one without end. */
function unpack(bytes: Buffer): Buffer {
  try {
    return gunzipSync(bytes, { maxOutputLength: LONGEST_DRAWING })
  } catch {
    return NOTHING
  }
}

const isPacked = (bytes: Buffer) => bytes.readUInt16BE(0) === 0x1f8b

/** LibreOffice takes an SVG for one by its first letters, whatever it is called. */
const mayBeDrawing = (start: Buffer) =>
  start.length > 1 && (isPacked(start) || /<([\w.-]+:)?svg[\s>]|<!doctype/i.test(withoutZeros(start)))

const withoutZeros = (bytes: Buffer) => bytes.toString('latin1').replaceAll('\0', '')

/** An SVG keeps the photos that lie in it, by the first letters of PNG, JPEG and GIF, and gets no picture that it names. */
function withoutFiles(bytes: Buffer): Buffer {
  const content = isPacked(bytes) ? unpack(bytes) : bytes
  if (content.length > 0 && !mayBeDrawing(content)) return bytes
  const svg = content.toString('latin1')
  // In another encoding, and in the values of entities, names may be spelt in any way.
  const isVeiled = /encoding\s*=\s*["'](?!utf-8|us-ascii|iso-8859|windows-125)/i.test(svg)
  if (svg.includes('\0') || isVeiled || (svg.includes('<!ENTITY') && svg.includes('&#'))) return NOTHING
  return Buffer.from(svg.replace(LINK, 'none'), 'latin1')
}
