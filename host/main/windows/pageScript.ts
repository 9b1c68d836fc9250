import type { HostPort } from '../../wire.ts'

/** Where main's scripts run beside the page's own, which neither see nor call them. One for all: each delays every page. */
export const worldName = 'main'

export interface PageScriptOptions {
  binding: string
  allowed: string[]
  port: Pick<HostPort, 'windowId' | 'kind' | 'info' | 'values'>
  /** A script that gets the port in place of the page itself. */
  bridge: string | undefined
}

/** Whether main serves a page at this address: `allowed` holds `file:` addresses of folders, and origins. */
export function isAllowed(address: string, allowed: string[]): boolean {
  const url = new URL(address)
  const file = plainTildes(url.href)
  return allowed.some((place) =>
    url.protocol === 'file:' ? file.startsWith(plainTildes(place)) : url.origin === place,
  )
}

/** Some write a "~" in an address as it is and others as "%7E", and Windows shortens folders to names like "JOHN~1". */
function plainTildes(address: string): string {
  return address.replace(/%7E/gi, '~')
}

/**
 * The script that runs before a page's own ones. The binding to main exists in every document of the window; it is
 * removed everywhere and kept only in the closure of an allowed page's top frame. Main's way back is a constant of the
 * document: whoever doesn't know its name finds no trace of it.
 */
export function pageScript({ binding, allowed, port, bridge }: PageScriptOptions): string {
  const handOver =
    bridge === undefined
      ? `Object.defineProperty(globalThis, 'desktopHostPort', { value: port })`
      : `;((desktopHostPort) => {\n${bridge}\n})(port)`
  return `const ${receiverName(binding)} = (() => {
  const send = globalThis[${literal(binding)}]
  delete globalThis[${literal(binding)}]
  if (!send || window.top !== window) return
  const file = location.href.replace(/%7E/gi, '~')
  const isAllowed = ${literal(allowed.map(plainTildes))}.some((place) =>
    location.protocol === 'file:' ? file.startsWith(place) : location.origin === place)
  if (!isAllowed) return
  const listeners = []
  let early = []
  const files = []
  const held = []
  const hear = (texts) => { for (const text of texts) for (const listener of listeners) listener(text) }
  const port = {
    ...${literal(port)},
    send,
    listen: (listener) => {
      listeners.push(listener)
      // What came early waits until the page's scripts have had their turn to listen.
      if (listeners.length === 1) setTimeout(() => { const texts = early; early = undefined; hear(texts) })
    },
    offerFile: (file) => files.push(file) - 1,
  }
  send('')
  ${handOver}
  return {
    // All of a long text but its end.
    hold: (piece) => { held.push(piece) },
    receive: ([end, ...others]) => {
      const texts = [held.splice(0).join('') + end, ...others]
      early ? early.push(...texts) : hear(texts)
    },
    file: (index) => files[index],
  }
})()`
}

/** The constant by which main reaches an allowed page. */
export function receiverName(binding: string): string {
  return `${binding}Back`
}

function literal(value: unknown): string {
  return JSON.stringify(value)
}
