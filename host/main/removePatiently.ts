import { rm } from 'node:fs/promises'
import { patiently } from './patiently.ts'

/**
 * A file or a whole folder; one that is missing is no failure. Node's own `maxRetries` begins anew in each folder on the
 * way to a file that stays held, which takes minutes.
 */
export const removePatiently = (path: string): Promise<void> =>
  patiently(() => rm(path, { recursive: true, force: true }))
