import { stat, statfs } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { Entry } from 'yauzl'
import { i18n } from '#renderer-process/services/i18n.ts'
import { FileSystemUtils } from '../files/FileSystemUtils.ts'
import { openArchive, safeEntries } from '../files/openArchive.ts'
import { ServiceFailure } from '../ServiceFailure.ts'

/** Refuses a file that could not be opened, in words for the teacher, before anything else is touched. */
export async function checkEntityArchive(filePath: string, container: string): Promise<void> {
  const texts = i18n.components.panels.Apps.fileErrors
  const entries = await readEntries(filePath)
  const roots = new Set(entries.map(({ fileName }) => fileName.split('/')[0]))
  const hasRecords = entries.some(({ fileName }) => /^[^/]+\/metadata\.json$/.test(fileName))
  if (roots.size !== 1 || !hasRecords) throw new ServiceFailure('NO_ENTITY', texts.noEntity)
  const size = entries.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
  if (size > (await freeSpace(container))) throw new ServiceFailure('NO_ROOM', texts.noRoom)
}

async function readEntries(filePath: string): Promise<Entry[]> {
  const texts = i18n.components.panels.Apps.fileErrors
  if (!(await stat(filePath).catch(() => undefined))?.isFile()) throw new ServiceFailure('NO_FILE', texts.noFile)
  try {
    const archive = await openArchive(filePath)
    try {
      return await safeEntries(archive, filePath)
    } finally {
      archive.close()
    }
  } catch (error) {
    const isUnsafe = /relative path|absolute path|invalid characters|is a link/.test((error as Error).message)
    throw isUnsafe
      ? new ServiceFailure('UNSAFE_ARCHIVE', texts.unsafe, error)
      : new ServiceFailure('DAMAGED_ARCHIVE', texts.damaged, error)
  }
}

async function freeSpace(folder: string): Promise<number> {
  await FileSystemUtils.ensureFolder(dirname(folder))
  const { bavail, bsize } = await statfs(dirname(folder))
  return bavail * bsize
}
