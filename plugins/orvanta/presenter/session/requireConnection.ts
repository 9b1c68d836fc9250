import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'

/**
 * For what is meant for this moment alone: pressed without a network, it would begin by itself once that is back, in whatever
 * the class does by then.
 */
export async function requireConnection(): Promise<void> {
  if (!ConnectionManager.isLost) await ConnectionManager.openConnection()
  await ConnectionManager.confirm()
}
