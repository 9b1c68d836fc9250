import { readFile, writeFile } from 'node:fs/promises'

const FIELD = 'INCLUDEPICTURE'

/**
 * Copies a letter whose fields show the pictures that were saved with them. Where LibreOffice finds this name, in these very
 * letters, it reads the picture from this machine instead. For a worker thread.
 */
export async function copyRtf(from: string, to: string): Promise<void> {
  const bytes = await readFile(from)
  for (let at = bytes.indexOf(FIELD); at >= 0; at = bytes.indexOf(FIELD, at)) bytes.write(FIELD[0]!.toLowerCase(), at)
  await writeFile(to, bytes)
}
