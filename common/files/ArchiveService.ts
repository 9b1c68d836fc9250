import { createWriteStream } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import { basename, dirname, join, relative, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { Entry, ZipFile as OpenArchive } from 'yauzl'
import { replaceFile } from '#host/main/replaceFile.ts'
import { FileSystemUtils } from './FileSystemUtils.ts'
import { inTurn } from './inTurn.ts'
import { openArchive, safeEntries } from './openArchive.ts'
import { unpackEntry } from './unpackEntry.ts'
import { type ArchiveEntries, zipStream } from './zipStream.ts'

/** Ends the name of a file whose place another has taken, or none. Archives hold it under its own name again. */
export const ORIGINAL = '.original'

/** Windows passes over dots and blanks at the end. */
export const isOriginal = (path = ''): boolean => /\.original[. ]*$/i.test(path)

/** Writes and reads zip archives. */
export const ArchiveService = {
  /**
   * Packs the folder's content under one root folder. An archive that is there already is replaced at the end.
   * `instead` holds texts that take the place of files, by their paths in the folder with "/".
   */
  async archiveFolder(
    archiveFilePath: string,
    folder: string,
    rootName: string,
    instead: Record<string, string> = {},
  ): Promise<{ archiveFilePath: string }> {
    const entries: ArchiveEntries = new Map()
    const files = await filesIn(folder)
    for (const [name, path] of files) {
      if (!files.has(name + ORIGINAL)) entries.set(`${rootName}/${name.replace(/\.original$/, '')}`, path)
    }
    for (const [name, text] of Object.entries(instead)) entries.set(`${rootName}/${name}`, Buffer.from(text))
    await pack(archiveFilePath, entries)
    return { archiveFilePath }
  },

  /** Packs one file under its own name. */
  async archiveFile(archiveFilePath: string, file: string): Promise<{ archiveFilePath: string }> {
    await pack(archiveFilePath, new Map([[basename(file), file]]))
    return { archiveFilePath }
  },

  /**
   * Nothing is touched when the archive can't be read or holds an entry that would not stay in the destination.
   * `placeOf` may give an entry another name there.
   */
  async extractZip(
    archiveFilePath: string,
    destinationFolder: string,
    emptyFirst = true,
    placeOf = (name: string) => name,
  ): Promise<{ destinationFolder: string }> {
    const archive = await openArchive(archiveFilePath)
    try {
      const entries = await safeEntries(archive, archiveFilePath)
      if (emptyFirst) await FileSystemUtils.emptyDirectory(destinationFolder)
      else await mkdir(destinationFolder, { recursive: true })
      for (const entry of entries) {
        await unpack(archive, archiveFilePath, entry, join(destinationFolder, placeOf(entry.fileName)))
      }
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

/** The paths of all files in the folder, by their names in an archive. */
export async function filesIn(folder: string): Promise<Map<string, string>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const paths = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name))
  return new Map(paths.map((path) => [relative(folder, path).split(sep).join('/'), path]))
}

export function pack(archiveFilePath: string, entries: ArchiveEntries): Promise<void> {
  return inTurn(archiveFilePath, () =>
    replaceFile(archiveFilePath, async (newFile) => {
      const bytes = zipStream(entries)
      const output = createWriteStream(newFile, { flush: true })
      try {
        await pipeline(bytes, output)
      } finally {
        output.destroy()
        // One that is still being opened would otherwise appear after it was removed.
        if (!output.closed) await new Promise<void>((resolve) => output.once('close', resolve))
      }
    }),
  )
}

async function unpack(archive: OpenArchive, archivePath: string, entry: Entry, path: string): Promise<void> {
  if (entry.fileName.endsWith('/')) {
    await mkdir(path, { recursive: true })
    return
  }
  await mkdir(dirname(path), { recursive: true })
  await unpackEntry(archive, archivePath, entry, path)
}
