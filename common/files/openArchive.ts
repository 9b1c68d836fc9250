import { basename } from 'node:path'
import type { Entry, ZipFile as OpenArchive } from 'yauzl'

export async function openArchive(path: string): Promise<OpenArchive> {
  // The shell starts sooner without it.
  const { openPromise } = await import('yauzl')
  return openPromise(path, { autoClose: false, lazyEntries: true })
}

/** The reader itself refuses absolute names and those that lead out of the archive's folder. */
export async function safeEntries(archive: OpenArchive, path: string): Promise<Entry[]> {
  const entries: Entry[] = []
  try {
    for await (const entry of archive.eachEntry()) {
      if (isLink(entry)) throw new Error(`${entry.fileName} is a link`)
      entries.push(entry)
    }
  } catch (error) {
    throw new Error(`${basename(path)} was not unpacked: ${(error as Error).message}`, { cause: error })
  }
  return entries
}

/** The file kind that Unix programs note in the upper half of the attributes. */
function isLink({ externalFileAttributes }: Entry): boolean {
  return ((externalFileAttributes >>> 16) & 0o170000) === 0o120000
}
