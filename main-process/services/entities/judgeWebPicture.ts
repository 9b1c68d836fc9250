import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { Turns } from '#host/Turns.ts'
import { isLight, setEndlessPicturesAside } from './setEndlessPicturesAside.ts'

/** A lesson may name many, and each takes a program of its own. */
const turns = new Turns()

/** What a page shows of a picture that a lesson names on the web: the same as if it lay in the lesson's file. */
export async function judgeWebPicture(picture: Buffer, isDrawing: boolean): Promise<Buffer | undefined> {
  const name = isDrawing ? 'picture.svg' : 'picture'
  if (isLight(name, (at, length) => picture.subarray(at, at + length))) return picture
  return turns.take(async () => {
    const folder = await FileSystemUtils.createTempDirectory()
    try {
      const path = join(folder, name)
      await FileSystemUtils.writeFile(path, picture)
      await setEndlessPicturesAside(folder)
      return existsSync(path) ? await readFile(path) : undefined
    } finally {
      await FileSystemUtils.removeDirectory(folder)
    }
  })
}
