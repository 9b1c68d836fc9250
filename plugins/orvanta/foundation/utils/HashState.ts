import { AppRouter } from '../routing/AppRouter.ts'
import { startHash } from './startHash.ts'

/** Small pieces of page state, kept as `key=value` segments in the address's hash beside the route. */
export const HashState = {
  /** The value that the page was opened with, else the current one. */
  get(key: string, currentOnly = false): unknown {
    const text = (currentOnly ? undefined : find(startHash, key)) ?? find(location.hash, key)
    return text === undefined ? undefined : parse(text)
  },

  /** Replaces the current address, unless its route is no longer the expected one. */
  async set(key: string, value: unknown, expectedRoute?: string): Promise<void> {
    const segments = replaceSegment(location.hash, key, value)
    if (segments[0] !== '#' && segments[0] !== '#!') segments.unshift('#')
    if (expectedRoute && segments[1] !== expectedRoute) return
    AppRouter.replaceHash(segments.join('/'))
  },

  /** The hash that `set` would make of a given one. */
  formatState: (key: string, value: unknown, hash = location.hash): string =>
    replaceSegment(hash, key, value).join('/'),
}

function find(hash: string, key: string): string | undefined {
  const segment = hash.split('/').find((segment) => segment.split('=')[0] === key)
  return segment?.split('=')[1] || undefined
}

function parse(text: string): unknown {
  try {
    return JSON.parse(decodeURI(text))
  } catch {
    return text
  }
}

function replaceSegment(hash: string, key: string, value: unknown): string[] {
  const state = value ? `${key}=${typeof value === 'string' ? value : JSON.stringify(value)}` : ''
  const segments = hash.split('/')
  const isOfKey = (segment: string) => segment.split('=')[0] === key
  const replaced = segments.map((segment) => (isOfKey(segment) ? state : segment))
  if (!segments.some(isOfKey) && key) replaced.push(state)
  return replaced.filter(Boolean)
}
