import { basename, extname, join } from 'node:path'
import { isThere } from './isThere.ts'

/** The path of a file that doesn't exist yet: "Angles.ovl", else "Angles (2).ovl". */
export async function freePath(folder: string, name: string): Promise<string> {
  const ending = extname(name)
  let path = join(folder, name)
  for (let number = 2; await isThere(path); number++)
    path = join(folder, `${basename(name, ending)} (${number})${ending}`)
  return path
}
