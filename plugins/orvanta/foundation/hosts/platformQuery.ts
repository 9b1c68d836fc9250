// Kept for its names: nothing in the product uses this file.

export type HostHandler = (...details: never[]) => unknown

/** The way to a host that takes requests by name and answers, if at all, with events of its own. */
export interface PlatformQuery {
  /** Settles once the host has the request. */
  (name: string, json?: object): Promise<object>
  exists(): boolean
  /** An event has one handler: a new one takes the place of the earlier. */
  bind(event: string, handler: HostHandler): void
  unbind(event: string): void
}

/** The bridge of this name. The host finds the handlers in a global table named after the bridge. */
export function createPlatformQuery(
  name: string,
  findHost: () => ((name: string, json: object) => void) | undefined,
): PlatformQuery {
  const handlers: Record<string, HostHandler> = {}
  Object.assign(globalThis, { [`${name}Bind`]: handlers })
  const exists = () => findHost() !== undefined

  const query = async (request: string, json: object = {}) => {
    const callHost = findHost()
    if (!callHost) throw notFound(name)
    callHost(request, json)
    return {}
  }
  return Object.assign(query, {
    exists,
    bind: (event: string, handler: HostHandler) => {
      if (exists()) handlers[event] = handler
    },
    unbind: (event: string) => {
      if (exists()) delete handlers[event]
    },
  })
}

/** What every bridge rejects with where its host is missing. */
export function notFound(name: string): { code: number; error: string } {
  return { code: 404, error: `${name} not found` }
}
