import type { IncomingMessage } from 'node:http'
import proxyAddress from 'proxy-addr'

export type FindSender = (request: IncomingMessage) => { address: string; secure: boolean }

/** Tells where a request comes from and whether over HTTPS. Only these proxies are believed in that. */
export function senderFinder(trusted: readonly string[] = []): FindSender {
  const isTrusted = proxyAddress.compile([...trusted])
  return (request) => {
    const peer = request.socket.remoteAddress ?? ''
    if (!isTrusted(peer, 0)) return { address: peer, secure: false }
    const protocol = String(request.headers['x-forwarded-proto']).split(',', 1)[0]
    return { address: proxyAddress(request, isTrusted), secure: protocol?.trim() === 'https' }
  }
}
