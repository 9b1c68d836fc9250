/*
 * Works out the client's address and protocol, and reads the forwarding headers only if the direct
 * peer is on the list. The list is compiled when the finder is made, so a malformed entry throws
 * then and not during a request.
 */
import type { IncomingMessage } from 'node:http'
import proxyAddress from 'proxy-addr'

export type FindSource = (request: IncomingMessage) => { address: string; secure: boolean }

/** Tells where a request comes from and whether over HTTPS. Only these proxies are believed in that. */
export function sourceFinder(trusted: readonly string[] = []): FindSource {
  const isTrusted = readProxies(trusted)
  return (request) => {
    const peer = request.socket.remoteAddress ?? ''
    if (!isTrusted(peer, 0)) return { address: peer, secure: false }
    // Several proxies may leave a list, such as "https, http": its first entry counts. Without the
    // header this reads "undefined", which isn't "https".
    const protocol = String(request.headers['x-forwarded-proto']).split(',', 1)[0]
    return { address: proxyAddress(request, isTrusted), secure: protocol?.trim() === 'https' }
  }
}

function readProxies(trusted: readonly string[]) {
  try {
    return proxyAddress.compile([...trusted])
  } catch (cause) {
    const wanted = 'an IP address such as 10.0.0.5, a subnet such as 10.0.0.0/24, or "loopback"'
    throw new Error(`--trust-proxy takes ${wanted}, not "${trusted.join('", "')}".`, { cause })
  }
}
