import dns from 'node:dns'
import { vi } from 'vitest'

const ADDRESSES = [
  { address: '127.0.0.1', family: 4 },
  { address: '::1', family: 6 },
]

/** Gives every name two addresses, and keeps the computer busy while the first of them is tried. */
export function lookUpWhileBusy() {
  const lookUp = (_name: string, _options: object, done: (error: null, found: object[]) => void) => {
    setImmediate(() => {
      done(null, ADDRESSES)
      const end = performance.now() + 400
      while (performance.now() < end);
    })
  }
  vi.spyOn(dns, 'lookup').mockImplementation(lookUp as never)
}
