// Kept for its names: nothing in the product uses this file.

/** A view whose children are told of events by name. */
export interface EventHost {
  eventComponentRefs?: Record<string, object | null>
}

/** Gives the `ref` callback under which a child of the host is known. A second value is filed in the child's place. */
export function receiveEvents(host: EventHost, key: string) {
  return (component: object | null, replacement?: object): void => {
    host.eventComponentRefs ??= {}
    host.eventComponentRefs[key] = component && (replacement ?? component)
  }
}

/** Calls `handle` + the event's name on every known child that has it. Handlers are bound beforehand. */
export function emitEvent(host: EventHost, event: string, ...args: unknown[]): void {
  for (const component of Object.values(host.eventComponentRefs ?? {})) {
    const handle = (component as Record<string, unknown> | null)?.[`handle${event}`]
    if (typeof handle === 'function') handle(...args)
  }
}
