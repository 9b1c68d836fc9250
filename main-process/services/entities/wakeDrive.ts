import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { answers } from '#host/main/isThere.ts'

/** A disk that sleeps may need this long to tell of a folder. A network drive that is away would take minutes. */
const WAKING_MS = 10_000

/** Before something is written there. Rejects when the folder's drive stays silent. */
export async function wakeDrive(folder: string): Promise<void> {
  if (!(await answers(folder, WAKING_MS))) throw new ServiceFailure('NO_WRITE_ACCESS', `${folder} doesn't answer`)
}
