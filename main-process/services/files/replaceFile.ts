import { randomUUID } from 'node:crypto'
import { rename, rm } from 'node:fs/promises'

/**
 * Fills a new file beside the path and then renames it into place: whoever reads the path finds the old content or
 * the new one, each whole. When `fill` fails, the old file stays as it was.
 */
export async function replaceFile(path: string, fill: (newFile: string) => Promise<void>): Promise<void> {
  const newFile = `${path}.${randomUUID()}.part`
  try {
    await fill(newFile)
    await rename(newFile, path)
  } catch (error) {
    await rm(newFile, { force: true })
    throw error
  }
}
