/*
 * Finds the service that a page asks for by name and calls one of its methods. The service object
 * is made at a page's first call and reused for its later ones, so it can keep state for that
 * page.
 */
import type { PageKind } from '../types.ts'
import type { ServiceCaller, ServiceRegistry } from './types.ts'
import type { Page } from './windows/Page.ts'

interface Entry {
  kinds: PageKind[]
  serve: (caller: ServiceCaller) => object
  /**
   * Held weakly, so a page that is gone can be freed together with its service.
   */
  served: WeakMap<Page, object>
}

/** What pages may call in main, each service for the kinds of pages that it names. */
export class Services implements ServiceRegistry {
  private readonly entries = new Map<string, Entry>()

  provide<Service extends object>(name: string, kinds: PageKind[], serve: (caller: ServiceCaller) => Service): void {
    this.entries.set(name, { kinds, serve, served: new WeakMap() })
  }

  async call(page: Page, name: string, method: string, args: unknown[]): Promise<unknown> {
    const entry = this.entries.get(name)
    if (!entry?.kinds.includes(page.kind)) throw new Error(`This page has no service "${name}"`)
    const service = entry.served.get(page) ?? entry.serve(page)
    entry.served.set(page, service)
    // Names that every object inherits, such as `constructor` or `toString`, don't count as
    // offered.
    const offered = method in Object.prototype ? undefined : (service as Record<string, unknown>)[method]
    if (typeof offered !== 'function') throw new Error(`The service "${name}" has no "${method}"`)
    return offered.apply(service, args)
  }
}
