import { createReadStream, type ReadStream } from 'node:fs'
import type { PassThrough, Readable } from 'node:stream'
import { ZipFile } from 'yazl'

/** Each entry's name with its file's path or its content. */
export type ArchiveEntries = Map<string, string | Buffer>

const packedAlready = /\.(png|jpe?g|gif|webp|mp[34]|m4a|webm|ogg|avi|mov|pdf|zip)$/i

/** The bytes of a zip archive, as they are packed. It fails when a file can't be read. */
export function zipStream(entries: ArchiveEntries): Readable {
  const zip = new ZipFile()
  // The library's types tell less of it.
  const bytes = zip.outputStream as PassThrough
  let open: ReadStream | undefined
  // Whoever breaks off would leave the file open that is being packed, and Windows then keeps it.
  bytes.on('close', () => open?.destroy())
  const read = (path: string) => {
    open = createReadStream(path).on('error', (error) => bytes.destroy(error))
    if (bytes.destroyed) open.destroy()
    return open
  }
  zip.on('error', (error) => bytes.destroy(error))
  for (const [name, source] of entries) {
    // Trying hard would take long and gain nothing. Plain storing is no way out: not every reader takes it here.
    const options = packedAlready.test(name) ? { compressionLevel: 1 } : {}
    if (typeof source === 'string') zip.addReadStreamLazy(name, options, (give) => give(null, read(source)))
    else zip.addBuffer(source, name)
  }
  zip.end()
  return bytes
}
