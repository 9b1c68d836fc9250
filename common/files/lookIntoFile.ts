import { readSync } from 'node:fs'
import { open } from 'node:fs/promises'

/** Gives what `look` finds in a file, of which only the places that it asks for are read. */
export async function lookIntoFile<Result>(
  path: string,
  look: (read: (at: number, length: number) => Buffer) => Result,
): Promise<Result> {
  const file = await open(path)
  try {
    return look((at, length) => {
      const bytes = Buffer.alloc(length)
      return bytes.subarray(0, readSync(file.fd, bytes, 0, length, at))
    })
  } finally {
    await file.close()
  }
}
