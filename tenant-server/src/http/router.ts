/*
 * Sorts the routes into tables once, at construction, so that a request is compared only with rows
 * that could fit. Routes of fixed length are keyed by method and number of segments, open-ended
 * ones by method alone, and `find` tries the fixed ones first.
 */
import type { Resource, Route } from './resource.ts'

export interface Match {
  route: Route
  params: Record<string, string>
}

interface Pattern {
  segments: string[]
  route: Route
}

/** Finds the route of a request: a literal segment wins over a parameter, from left to right. */
export class Router {
  private readonly patterns = new Map<string, Pattern[]>()
  /** By method. */
  private readonly openEnded = new Map<string, Pattern[]>()

  constructor(resources: readonly Resource[], belongsHere: (route: Route) => boolean) {
    const seen = new Set<string>()
    for (const [path, route] of resources.flatMap((routes) => Object.entries(routes))) {
      if (!belongsHere(route)) continue
      // Names of parameters don't tell routes apart: "GET /a/:id" and "GET /a/:name" both become
      // "GET /a/:", and the second one throws.
      const shape = path.replace(/:[^/]+/g, ':')
      if (seen.has(shape)) throw new Error(`Two routes answer ${path}`)
      seen.add(shape)
      const [method = '', address = ''] = path.split(' ')
      const segments = address.split('/').slice(1)
      const [table, key] = route.takesRest ? [this.openEnded, method] : [this.patterns, `${method} ${segments.length}`]
      table.set(key, [...(table.get(key) ?? []), { segments, route }])
    }
    // Patterns under one key are equally long, so comparing ranks as strings goes segment by
    // segment: /a/:id is "01" and comes before /:x/b, "10".
    for (const patterns of this.patterns.values()) patterns.sort((a, b) => (rank(a) < rank(b) ? -1 : 1))
  }

  /** The route for a method and the segments of a path, which are decoded already. */
  find(method: string, segments: string[]): Match | undefined {
    for (const { segments: pattern, route } of this.patterns.get(`${method} ${segments.length}`) ?? []) {
      const params = matchSegments(pattern, segments)
      if (params) return { route, params }
    }
    for (const { segments: pattern, route } of this.openEnded.get(method) ?? []) {
      const last = pattern.length - 1
      // The last parameter gets the rest in one string: for /files/:path, the segments files, a, b
      // give "a/b". The check of the length turns down a bare /files, which has no rest.
      const params = matchSegments(pattern, [...segments.slice(0, last), segments.slice(last).join('/')])
      if (params && segments.length > last) return { route, params }
    }
    return undefined
  }
}

function matchSegments(pattern: string[], segments: string[]): Record<string, string> | undefined {
  const params: Record<string, string> = {}
  for (const [index, expected] of pattern.entries()) {
    const given = segments[index] ?? ''
    if (expected.startsWith(':')) params[expected.slice(1)] = given
    else if (expected !== given) return undefined
  }
  return params
}

function rank({ segments }: Pattern): string {
  return segments.map((segment) => (segment.startsWith(':') ? '1' : '0')).join('')
}
