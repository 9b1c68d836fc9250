import { createWriteStream } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import { basename, dirname, join, relative, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { type Entry, type ZipFile as OpenArchive, openPromise } from 'yauzl'
import { ZipFile } from 'yazl'
import { FileSystemUtils } from './FileSystemUtils.ts'
import { inTurn } from './inTurn.ts'
import { replaceFile } from './replaceFile.ts'

/** Writes and reads zip archives. */
export const ArchiveService = {
  /** Packs the folder's content under one root folder. An archive that is there already is replaced at the end. */
  async archiveFolder(archiveFilePath: string, folder: string, rootName: string): Promise<{ archiveFilePath: string }> {
    const entries = await readdir(folder, { recursive: true, withFileTypes: true })
    const files = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name))
    const names = files.map((file) => `${rootName}/${relative(folder, file).split(sep).join('/')}`)
    await pack(archiveFilePath, files, names)
    return { archiveFilePath }
  },

  /** Packs one file under its own name. */
  async archiveFile(archiveFilePath: string, file: string): Promise<{ archiveFilePath: string }> {
    await pack(archiveFilePath, [file], [basename(file)])
    return { archiveFilePath }
  },

  /** Nothing is touched when the archive can't be read or holds an entry that would not stay in the destination. */
  async extractZip(
    archiveFilePath: string,
    destinationFolder: string,
    emptyFirst = true,
  ): Promise<{ destinationFolder: string }> {
    const archive = await openArchive(archiveFilePath)
    try {
      const entries = await safeEntries(archive, archiveFilePath)
      if (emptyFirst) await FileSystemUtils.emptyDirectory(destinationFolder)
      else await mkdir(destinationFolder, { recursive: true })
      for (const entry of entries) await unpack(archive, entry, join(destinationFolder, entry.fileName))
    } finally {
      archive.close()
    }
    return { destinationFolder }
  },

  /** The folder that the first entry lies in. */
  async getRootFolder(archiveFilePath: string): Promise<string | undefined> {
    const archive = await openArchive(archiveFilePath)
    try {
      for await (const { fileName } of archive.eachEntry()) {
        return fileName.includes('/') ? fileName.slice(0, fileName.indexOf('/')) : undefined
      }
      return undefined
    } finally {
      archive.close()
    }
  },
}

function pack(archiveFilePath: string, files: string[], names: string[]): Promise<void> {
  return inTurn(archiveFilePath, () =>
    replaceFile(archiveFilePath, async (newFile) => {
      const zip = new ZipFile()
      const failed = new Promise<never>((_, reject) => zip.on('error', reject))
      files.forEach((file, index) => {
        zip.addFile(file, names[index]!)
      })
      zip.end()
      const output = createWriteStream(newFile, { flush: true })
      try {
        await Promise.race([pipeline(zip.outputStream, output), failed])
      } finally {
        output.destroy()
      }
    }),
  )
}

const openArchive = (path: string) => openPromise(path, { autoClose: false, lazyEntries: true })

/** The reader itself refuses absolute names and those that lead out of the archive's folder. */
async function safeEntries(archive: OpenArchive, path: string): Promise<Entry[]> {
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

async function unpack(archive: OpenArchive, entry: Entry, path: string): Promise<void> {
  if (entry.fileName.endsWith('/')) {
    await mkdir(path, { recursive: true })
    return
  }
  await mkdir(dirname(path), { recursive: true })
  await pipeline(await archive.openReadStreamPromise(entry), createWriteStream(path))
}

/** The file kind that Unix programs note in the upper half of the attributes. */
function isLink({ externalFileAttributes }: Entry): boolean {
  return ((externalFileAttributes >>> 16) & 0o170000) === 0o120000
}
