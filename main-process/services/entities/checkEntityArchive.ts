/*
 * Looks at an archive before it is unpacked: that it is a file, opens, has entries with acceptable
 * paths, holds one root folder with its records, and fits on the disk. The first check that fails
 * ends it with a `ServiceFailure`, which carries a code for the program and a text for the
 * teacher.
 */
import { stat, statfs } from 'node:fs/promises'
import { dirname } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { openArchive, safeEntries } from '#common/files/openArchive.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { i18n } from '#common/shell/i18n.ts'

/** Refuses a file that could not be opened, in words for the teacher, before anything else is touched. Damaged content shows in unpacking. */
export async function checkEntityArchive(filePath: string, container: string): Promise<void> {
  const texts = i18n.components.panels.Apps.fileErrors
  if (!(await stat(filePath).catch(() => undefined))?.isFile()) throw new ServiceFailure('NO_FILE', texts.noFile)
  const archive = await openArchive(filePath).catch(refuse)
  try {
    const entries = await safeEntries(archive, filePath).catch(refuse)
    // `Root/l1/json/lesson.json` gives `Root`. A file beside the root folder, such as `Thumbs.db`,
    // has no slash and doesn't count.
    const roots = new Set(entries.flatMap(({ fileName }) => /^[^/]+(?=\/)/.exec(fileName) ?? []))
    const hasRecords = entries.some(({ fileName }) => /^[^/]+\/metadata\.json$/.test(fileName))
    if (roots.size !== 1 || !hasRecords) throw new ServiceFailure('NO_ENTITY', texts.noEntity)
    // The unpacked sizes count, since a small archive can hold far more than its own length.
    const size = entries.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
    if (size > (await freeSpace(container))) throw new ServiceFailure('NO_ROOM', texts.noRoom)
  } finally {
    archive.close()
  }
}

function refuse(error: Error): never {
  const { damaged, unsafe } = i18n.components.panels.Apps.fileErrors
  // The libraries' errors are told apart by their wording alone. A message that matches none of
  // these counts as damage.
  if (/relative path|absolute path|invalid characters|is a link/.test(error.message))
    throw new ServiceFailure('UNSAFE_ARCHIVE', unsafe, error)
  throw new ServiceFailure('DAMAGED_ARCHIVE', damaged, error)
}

async function freeSpace(folder: string): Promise<number> {
  // `statfs` needs a folder that exists, and before the first lesson there may be none.
  await FileSystemUtils.ensureFolder(dirname(folder))
  const { bavail, bsize } = await statfs(dirname(folder))
  return bavail * bsize
}
