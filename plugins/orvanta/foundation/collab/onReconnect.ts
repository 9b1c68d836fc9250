import { ConnectionManager } from './ConnectionManager.ts'

/** Calls after each break of the connection, and gives back the function that ends it. */
export function onReconnect(call: () => void): () => void {
  const { RECONNECTED } = ConnectionManager.EVENTS
  ConnectionManager.addListener(RECONNECTED, call)
  return () => ConnectionManager.removeListener(RECONNECTED, call)
}
