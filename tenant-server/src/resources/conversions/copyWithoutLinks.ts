import { createWriteStream } from 'node:fs'
import type { PassThrough } from 'node:stream'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { XMLParser } from 'fast-xml-parser'
import { ZipFile } from 'yazl'
import { openArchive, safeEntries } from '#common/files/openArchive.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { refusal } from '../../http/refusal.ts'

const RELATIONS = 'http://schemas.openxmlformats.org/package/2006/relationships'
/** Whoever reads the pages may follow these; LibreOffice itself has no way to the web. */
const OF_WEB = /^(https?|mailto|tel):/i

const parser = new XMLParser({
  ignoreAttributes: false,
  attributeNamePrefix: '',
  removeNSPrefix: true,
  htmlEntities: true,
  isArray: (name) => name === 'Relationship',
})

/**
 * Copies an office file of the newer kind without its links to files: LibreOffice prints whatever they lead to on this
 * machine, such as a table that is shown as an object. All is packed anew, so that it finds nothing else in there. For a
 * process of its own.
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
      if (/\.rels$/i.test(part.fileName)) {
        const relations = await text(await archive.openReadStreamPromise(part))
        copy.addBuffer(Buffer.from(withoutLinks(relations)), part.fileName)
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
