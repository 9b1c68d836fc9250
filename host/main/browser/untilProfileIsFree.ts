import { once } from 'node:events'
import { readlink, rm } from 'node:fs/promises'
import { connect } from 'node:net'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const PATIENCE = 15_000

/**
 * The browser of a shell that has crashed may still be ending. A new one would only hand its window over to it, and both
 * would be gone a moment later.
 */
export async function untilProfileIsFree(profile: string): Promise<void> {
  for (const end = performance.now() + PATIENCE; performance.now() < end && (await isInUse(profile)); ) await wait(50)
}

/**
 * On Windows nobody can remove the browser's file as long as it runs. Elsewhere there is a socket. After a power cut either
 * may still be there, and belongs to nobody.
 */
async function isInUse(profile: string): Promise<boolean> {
  if (process.platform === 'win32') {
    return rm(join(profile, 'lockfile'), { force: true }).then(
      () => false,
      () => true,
    )
  }
  const socket = await readlink(join(profile, 'SingletonSocket')).catch(() => undefined)
  if (!socket) return false
  const line = connect(socket)
  const isAnswered = await once(line, 'connect').then(
    () => true,
    () => false,
  )
  line.destroy()
  return isAnswered
}
