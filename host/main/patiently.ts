/** What Windows answers while another program has a file open, or one in the folder. */
const heldCodes = ['EPERM', 'EACCES', 'EBUSY', 'ENOTEMPTY']
const LONGEST_PAUSE = 640

/** Virus scanners and backups read a new file at once, and a page holds its film. For that moment it can't be renamed or removed. */
export async function patiently<Result>(work: () => Promise<Result>): Promise<Result> {
  for (let pause = 20; ; pause *= 2) {
    try {
      return await work()
    } catch (error) {
      if (!heldCodes.includes(String((error as NodeJS.ErrnoException).code)) || pause > LONGEST_PAUSE) throw error
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
  }
}
