import { rename } from 'node:fs/promises'

/** What Windows answers while another program has the file open. */
const heldCodes = ['EPERM', 'EACCES', 'EBUSY']
const LONGEST_PAUSE = 640

/** Virus scanners and backups read a new file at once, and it can't be renamed for that moment. */
export async function renamePatiently(from: string, to: string): Promise<void> {
  for (let pause = 20; ; pause *= 2) {
    try {
      return await rename(from, to)
    } catch (error) {
      if (!heldCodes.includes(String((error as NodeJS.ErrnoException).code)) || pause > LONGEST_PAUSE) throw error
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
  }
}
