import { networkInterfaces } from 'node:os'
import type { Settings } from '../../http/resource.ts'

const LOOPBACK = /^(localhost|127(\.\d+){3}|\[?::1\]?)$/
const EVERY_ADDRESS = ['0.0.0.0', '::']

export interface StudentAddress {
  /** The server as students' devices reach it: "localhost" means nothing to a phone. */
  studentUrl: string
  /** No other device reaches it at all. */
  localOnly: boolean
}

export function findStudentAddress(
  origin: string,
  { publicUrl, host }: Pick<Settings, 'publicUrl' | 'host'>,
  findOwnAddress = findNetworkAddress,
): StudentAddress {
  if (publicUrl) return { studentUrl: publicUrl.replace(/\/+$/, ''), localOnly: false }
  const url = new URL(origin)
  if (!LOOPBACK.test(url.hostname)) return { studentUrl: origin, localOnly: false }
  const address = (host && EVERY_ADDRESS.includes(host) ? findOwnAddress() : host) ?? '127.0.0.1'
  const localOnly = LOOPBACK.test(address)
  url.hostname = localOnly ? '127.0.0.1' : address.includes(':') ? `[${address}]` : address
  return { studentUrl: url.origin, localOnly }
}

/** This machine's address in the network of the room. Bridges of virtual machines and links without a router come last. */
function findNetworkAddress(): string | undefined {
  const addresses = Object.entries(networkInterfaces()).flatMap(([name, entries = []]) =>
    entries
      .filter(({ family, internal }) => family === 'IPv4' && !internal)
      .map(({ address }) => ({
        address,
        isUnlikely: /^(br-|docker|v|tun|utun)/i.test(name) || address.startsWith('169.254.'),
      })),
  )
  return (addresses.find(({ isUnlikely }) => !isUnlikely) ?? addresses[0])?.address
}
