import type { ProxySettings } from './systemProxy.ts'

/** Gives the address of the proxy for a URL; nothing when it is reached directly. */
export type FindProxy = (url: string) => Promise<string | undefined>

/** Browsers never ask a proxy for this computer itself. */
const ownComputer = ['localhost', '*.localhost', '127.*', '[::1]']

export async function createProxyFinder(settings: ProxySettings): Promise<FindProxy> {
  const { http, https, direct = [], script } = settings
  const isDirect = [...ownComputer, ...direct].map(matcherOf)
  const choose = script ? await loadScript(script) : undefined
  return async (url) => {
    const { hostname, protocol } = new URL(url)
    if (isDirect.some((matches) => matches(hostname))) return undefined
    const proxy = choose ? readAnswer(await choose(url)) : protocol === 'https:' ? https : http
    return proxy && (proxy.includes('://') ? proxy : `http://${proxy}`)
  }
}

function matcherOf(pattern: string): (host: string) => boolean {
  if (pattern === '<local>') return (host) => !/[.:]/.test(host)
  const parts = pattern.replace(/:\d+$/, '').toLowerCase().split('*')
  const expression = new RegExp(`^${parts.map((part) => part.replace(/[^\w-]/g, '\\$&')).join('.*')}$`)
  return (host) => expression.test(host)
}

/** It comes from the network's administrator and runs on its own, without a way to this computer. */
async function loadScript(address: string): Promise<(url: string) => Promise<string>> {
  const [{ createPacResolver }, { QuickJS }, answer] = await Promise.all([
    import('pac-resolver'),
    import('quickjs-wasi'),
    fetch(address),
  ])
  if (!answer.ok) throw new Error(`The proxy script ${address} can't be read: status ${answer.status}`)
  return createPacResolver(await QuickJS.create(), await answer.text())
}

/** "PROXY a:80; DIRECT" names the choices in their order. */
function readAnswer(answer: string): string | undefined {
  const [kind = '', proxy = ''] = answer.split(';')[0]!.trim().split(/\s+/)
  return /^(PROXY|HTTPS?)$/i.test(kind) ? `${kind.toUpperCase() === 'HTTPS' ? 'https' : 'http'}://${proxy}` : undefined
}
