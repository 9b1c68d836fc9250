import { randomUUID } from 'node:crypto'
import { readdir, rm } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { renamePatiently } from './renamePatiently.ts'
import { shortened } from './safeName.ts'

/**
 * Fills a new file beside the path and then renames it into place: whoever reads the path finds the old content or
 * the new one, each whole. When `fill` fails, the old file stays as it was.
 */
export async function replaceFile(path: string, fill: (newFile: string) => Promise<void>): Promise<void> {
  const newFile = unfinishedPath(path)
  try {
    await fill(newFile)
    await renamePatiently(newFile, path)
  } catch (error) {
    await rm(newFile, { force: true })
    throw error
  }
}

/** Beside the path, under a name that is as good as the file's own one. */
export const unfinishedPath = (path: string): string => join(dirname(path), `${shortName(path)}.${randomUUID()}.part`)

/** With the rest of the new file's name it must fit into the 255 bytes that file systems take. */
const shortName = (path: string): string => shortened(basename(path), 255 - 42)

/** Removes the new files that a killed program has left beside the path. Nobody may be replacing it meanwhile. */
export async function removeUnfinished(path: string): Promise<void> {
  const start = `${shortName(path)}.`
  for (const name of await readdir(dirname(path))) {
    const isUnfinished = name.startsWith(start) && /^[\da-f-]{36}\.part$/.test(name.slice(start.length))
    if (isUnfinished) await rm(join(dirname(path), name), { force: true })
  }
}
