import type { DevToolsSession } from '../browser/DevTools.ts'

/** Cuts a page from the network, or connects it again. */
export function setOffline(session: DevToolsSession, offline: boolean): void {
  const speed = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
  session.tell('Network.emulateNetworkConditions', { offline, ...speed })
}
