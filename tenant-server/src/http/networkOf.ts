import ipaddr from 'ipaddr.js'

/** A single computer may have all the IPv6 addresses of its network, and would get a turn for each. */
export function networkOf(address: string): string {
  const parsed = ipaddr.isValid(address) ? ipaddr.process(address) : undefined
  return parsed instanceof ipaddr.IPv6 ? parsed.parts.slice(0, 4).join(':') : address
}
