/*
 * An in-memory main process is joined here to the host object of one page, the window `wheel`.
 * What the page sends is noted in `told` and handed to `memory`; what `memory` delivers goes to
 * the listeners that the page has set with `on`. All of it is made once per module load, so tests
 * that share the module share its state.
 */
import { setApplication } from '#common/shell/application.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { Listeners } from '#host/Listeners.ts'
import type { DevToolsSession } from '#host/main/browser/DevTools.ts'
import { BrowserNet } from '#host/main/net/BrowserNet.ts'
import { BrowserCookies } from '#host/main/net/Cookies.ts'
import type { PageHost, Remote } from '#host/page/types.ts'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'

/** The main process behind `host`; a test registers those of its services that it needs. */
export const memory = new MemoryShell()

/** What the page has sent to main. */
export const told: Array<[name: string, ...args: unknown[]]> = []

const listeners = new Listeners<Messages>()
// The window's id is ignored: a message delivered to any window reaches this page's listeners.
memory.deliver = (_, name, args) => listeners.emit(name as keyof Messages, ...(args as never))

/** Stands in for `host.ts` of a page: `vi.mock('../host.ts', () => import('../testing/host.ts'))`. */
export const host = {
  windowId: 'wheel',
  info: memory.shell.app.info,
  flags: memory.shell.app.flags,
  windows: memory.shell.windows,
  send: (name, ...args) => {
    told.push([name, ...args])
    memory.receive('wheel', name, ...args)
  },
  on: (name, listener) => listeners.on(name, listener),
  off: (name, listener) => listeners.off(name, listener),
  service: <Service extends object>(name: string) =>
    new Proxy({} as Remote<Service>, {
      // The service is looked up at each call, so a test may provide it after the page's modules
      // have made their proxies. Being async, it turns a missing method into a rejection.
      get:
        (_, method) =>
        async (...args: unknown[]) =>
          (memory.service('wheel', name) as Record<string, (...args: unknown[]) => unknown>)[String(method)]!(...args),
    }),
} as Partial<PageHost<Messages, WindowEvents>> as PageHost<Messages, WindowEvents>

setApplication(host)

/** Real requests; the cookies of the browser profile are kept here. */
export function createNet(): BrowserNet {
  const cookies = new Map<string, object>()
  const send = async (method: string, params?: { cookies: Array<{ name: string; url?: string; domain?: string }> }) => {
    if (method === 'Storage.getCookies') return { cookies: [...cookies.values()] }
    // Any method but `Storage.getCookies` counts as setting cookies, and must bring them.
    for (const cookie of params!.cookies) {
      const domain = cookie.domain ?? new URL(cookie.url!).hostname
      // Name and domain make the key, so a second cookie with both replaces the first, whatever
      // its path. Without `expires` it is a session cookie, unless it says otherwise itself.
      cookies.set(`${cookie.name}@${domain}`, { session: !('expires' in cookie), ...cookie, domain })
    }
  }
  const browserCookies = new BrowserCookies(() => ({ send }) as unknown as DevToolsSession)
  return new BrowserNet(browserCookies, () => false, { find: () => undefined, askFor: async () => false })
}
