/*
 * Takes the proxy settings from the environment, and asks the platform's own settings program only
 * when that names neither a proxy nor a script. A reader for each platform turns the printed text
 * into the same ProxySettings. In the readers a script, where one is set, comes before fixed
 * proxies.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** Proxies as "host:port" or as addresses. */
export interface ProxySettings {
  /**
   * For http: addresses; without it they are reached directly.
   */
  http?: string
  /**
   * For https: addresses. It goes by the protocol of the address asked for, not by that of the
   * proxy.
   */
  https?: string
  /** Hosts without a proxy: "*.example.org", "10.*", "<local>" for names without a dot. */
  direct?: string[]
  /** The address of a script that chooses the proxy for each address. */
  script?: string
}

/** What the user's browser goes by: the environment, else the system's settings. */
export async function readSystemProxy(environment = process.env): Promise<ProxySettings> {
  const named = fromEnvironment(environment)
  // A list of exceptions alone doesn't count as a setting here.
  if (named.http || named.https || named.script) return named
  const source = sources[process.platform]
  if (!source) return named
  const [program, args, read] = source
  try {
    // Awaited inside the try, so that a missing program or a failing exit code ends in the catch.
    return read((await promisify(execFile)(program, args)).stdout)
  } catch {
    // A desktop without such settings has no proxy either.
    return named
  }
}

type Source = [program: string, args: string[], read: (text: string) => ProxySettings]

const sources: Partial<Record<NodeJS.Platform, Source>> = {
  win32: [
    'reg',
    ['query', String.raw`HKCU\Software\Microsoft\Windows\CurrentVersion\Internet Settings`],
    readWindowsProxy,
  ],
  darwin: ['scutil', ['--proxy'], readMacProxy],
  linux: ['gsettings', ['list-recursively', 'org.gnome.system.proxy'], readGnomeProxy],
}

function fromEnvironment(environment: NodeJS.ProcessEnv): ProxySettings {
  // The lower-case name wins, and an empty value counts as unset.
  const read = (name: string) => environment[name] || environment[name.toUpperCase()] || undefined
  const all = read('all_proxy')
  const direct = listOf(read('no_proxy'), ',').map((host) => (/^[a-z.]/i.test(host) ? `*${host}` : host))
  return { http: read('http_proxy') ?? all, https: read('https_proxy') ?? all, direct, script: read('auto_proxy') }
}

export function readWindowsProxy(text: string): ProxySettings {
  // A line holds name, type and value, as in "ProxyEnable REG_DWORD 0x1".
  const read = (name: string) => new RegExp(`^\\s*${name}\\s+REG_\\w+\\s+(.*?)\\s*$`, 'm').exec(text)?.[1]
  const script = read('AutoConfigURL')
  if (script) return { script }
  const server = read('ProxyServer') ?? ''
  // Number reads "0x1" as 1, and a missing value as NaN, which counts as switched off.
  if (Number(read('ProxyEnable')) !== 1 || !server) return {}
  // One for all, or "http=proxy:80;https=proxy:443".
  const byKind = Object.fromEntries(listOf(server, ';').map((pair) => pair.split('=', 2)))
  // "proxy:8080" serves both kinds. With "http=proxy:80" alone, https stays undefined.
  const { http, https } = server.includes('=') ? byKind : { http: server, https: server }
  return { http, https, direct: listOf(read('ProxyOverride'), ';') }
}

export function readMacProxy(text: string): ProxySettings {
  const read = (name: string) => new RegExp(`^\\s*${name} : (.*)$`, 'm').exec(text)?.[1]
  if (read('ProxyAutoConfigEnable') === '1') return { script: read('ProxyAutoConfigURLString') }
  // "HTTPEnable : 1", "HTTPProxy : proxy" and "HTTPPort : 8080" give "proxy:8080".
  const proxyFor = (kind: string) =>
    read(`${kind}Enable`) === '1' ? `${read(`${kind}Proxy`)}:${read(`${kind}Port`)}` : undefined
  // The entries stand between braces as "0 : *.local"; without a list there are no exceptions.
  const exceptions = /ExceptionsList : <array> \{([^}]*)\}/.exec(text)?.[1] ?? ''
  const direct = [...exceptions.matchAll(/\d+ : (.*)/g)].map(([, host = '']) => host)
  return { http: proxyFor('HTTP'), https: proxyFor('HTTPS'), direct }
}

export function readGnomeProxy(text: string): ProxySettings {
  // The key brings its own space or dot: " mode" finds "org.gnome.system.proxy mode 'manual'" and
  // gives "manual".
  const read = (key: string) =>
    (new RegExp(`^org\\.gnome\\.system\\.proxy${key} (.*)$`, 'm').exec(text)?.[1] ?? '').replace(/^'|'$/g, '')
  const mode = read(' mode')
  if (mode === 'auto') return { script: read(' autoconfig-url') || undefined }
  if (mode !== 'manual') return {}
  const proxyFor = (kind: string) =>
    read(`.${kind} host`) ? `${read(`.${kind} host`)}:${read(`.${kind} port`)}` : undefined
  // The list begins with a bracket, so its inner quotes are still there to match.
  const direct = [...read(' ignore-hosts').matchAll(/'([^']*)'/g)].map(([, host = '']) => host)
  return { http: proxyFor('http'), https: proxyFor('https'), direct }
}

function listOf(text: string | undefined, separator: string): string[] {
  // Blank parts become empty arrays, which flatMap drops: "a; ;b" gives "a" and "b".
  return (text ?? '').split(separator).flatMap((part) => part.trim() || [])
}
