import { networkInterfaces } from 'node:os'
import type { ProxySettings } from './systemProxy.ts'

/** Gives the address of the proxy for a URL; nothing when it is reached directly. */
export type FindProxy = (url: string) => Promise<string | undefined>

/** Browsers never ask a proxy for this computer itself. */
const ownComputer = ['localhost', '*.localhost', '127.*', '[::1]']

export async function createProxyFinder(settings: ProxySettings): Promise<FindProxy> {
  const { http, https, direct = [], script } = settings
  const isDirect = [...ownComputer, ...direct].map(matcherOf)
  const choose = script ? await loadScript(script).catch(withoutScript) : undefined
  return async (url) => {
    const { hostname, protocol } = new URL(url)
    if (isDirect.some((matches) => matches(hostname))) return undefined
    const proxy = choose ? readAnswer(await choose(url).catch(withoutScript)) : protocol === 'https:' ? https : http
    return proxy && (proxy.includes('://') ? proxy : `http://${proxy}`)
  }
}

function matcherOf(pattern: string): (host: string) => boolean {
  if (pattern === '<local>') return (host) => !/[.:]/.test(host)
  const parts = pattern.replace(/:\d+$/, '').toLowerCase().split('*')
  const expression = new RegExp(`^${parts.map((part) => part.replace(/[^\w-]/g, '\\$&')).join('.*')}$`)
  return (host) => expression.test(host)
}

/** Whoever takes it out of its network reaches the school directly, as by the browser. */
function withoutScript(error: unknown): undefined {
  console.warn('findProxy', error)
}

/** How often the machine asks whether to go on: a list of 20,000 hosts takes it 8 times. */
const MOST_STEPS = 5000
const SCRIPT_PATIENCE = 5000

/** It comes from the network and runs on its own: it can look up names, and neither hold this program up nor fill it. */
async function loadScript(address: string): Promise<(url: string) => Promise<string>> {
  const [{ createPacResolver }, { QuickJS }, script] = await Promise.all([
    import('pac-resolver'),
    import('quickjs-wasi'),
    readScript(address),
  ])
  let steps = 0
  const machine = await QuickJS.create({ memoryLimit: 64 * 2 ** 20, interruptHandler: () => ++steps > MOST_STEPS })
  // The library's own way to the address asks a computer outside.
  const choose = createPacResolver(machine, script, { sandbox: { alert: () => undefined, myIpAddress: ownAddress } })
  return (url) => {
    steps = 0
    const { protocol, origin } = new URL(url)
    // What a safe connection hides isn't for the script either.
    return choose(protocol === 'https:' ? `${origin}/` : url)
  }
}

async function readScript(address: string): Promise<string> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(SCRIPT_PATIENCE) })
  if (!answer.ok) throw new Error(`The proxy script ${address} can't be read: status ${answer.status}`)
  return answer.text()
}

function ownAddress(): string {
  const all = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? [])
  return all.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? '127.0.0.1'
}

/** "PROXY a:80; DIRECT" names the choices in their order. */
function readAnswer(answer: unknown): string | undefined {
  const [kind = '', proxy = ''] = String(answer).split(';')[0]!.trim().split(/\s+/)
  return /^(PROXY|HTTPS?)$/i.test(kind) ? `${kind.toUpperCase() === 'HTTPS' ? 'https' : 'http'}://${proxy}` : undefined
}
