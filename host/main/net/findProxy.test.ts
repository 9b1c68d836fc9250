/*
 * Checks which proxy is chosen for an address, from the settings as each system words them to the
 * answer of the finder. The readers turn the text of Windows, macOS, GNOME or the environment into
 * settings, and `createProxyFinder` makes of these a function from address to proxy, where
 * undefined means a direct way. The last two tests give it a script's address instead, once with a
 * server behind it and once without.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { createProxyFinder } from './findProxy.ts'
import { type ProxySettings, readGnomeProxy, readMacProxy, readSystemProxy, readWindowsProxy } from './systemProxy.ts'

/**
 * Builds a registry listing: the key on the first line, then the values indented by four spaces,
 * with Windows line ends.
 */
const windows = (...lines: string[]) =>
  readWindowsProxy(['HKEY_CURRENT_USER\\Software', ...lines.map((line) => `    ${line}`)].join('\r\n'))

const [http, https] = ['http://school.example/', 'https://school.example/']

test.each<[string, ProxySettings | Promise<ProxySettings>, string, string | undefined]>([
  ['none', {}, https, undefined],
  [
    'Windows, one for all',
    windows('ProxyEnable    REG_DWORD    0x1', 'ProxyServer    REG_SZ    proxy:8080'),
    https,
    'http://proxy:8080',
  ],
  [
    'Windows, one for each',
    windows('ProxyEnable    REG_DWORD    0x1', 'ProxyServer    REG_SZ    http=a:1;https=b:2'),
    https,
    'http://b:2',
  ],
  [
    'Windows, switched off',
    windows('ProxyEnable    REG_DWORD    0x0', 'ProxyServer    REG_SZ    proxy:8080'),
    http,
    undefined,
  ],
  [
    'Windows, exceptions',
    windows('ProxyEnable REG_DWORD 0x1', 'ProxyServer REG_SZ proxy:80', 'ProxyOverride REG_SZ 10.*;*.example;<local>'),
    https,
    undefined,
  ],
  [
    'macOS',
    readMacProxy('<dictionary> {\n  HTTPSEnable : 1\n  HTTPSPort : 3128\n  HTTPSProxy : proxy\n}'),
    https,
    'http://proxy:3128',
  ],
  [
    'macOS, exceptions',
    readMacProxy(
      'ExceptionsList : <array> {\n    0 : *.local\n    1 : school.example\n  }\n  HTTPEnable : 1\n  HTTPPort : 80\n  HTTPProxy : proxy',
    ),
    http,
    undefined,
  ],
  [
    'GNOME',
    readGnomeProxy(
      "org.gnome.system.proxy mode 'manual'\norg.gnome.system.proxy ignore-hosts ['localhost']\norg.gnome.system.proxy.http host 'proxy'\norg.gnome.system.proxy.http port 8080",
    ),
    http,
    'http://proxy:8080',
  ],
  [
    'environment',
    readSystemProxy({ HTTPS_PROXY: 'http://proxy:1', no_proxy: 'other.example' }),
    https,
    'http://proxy:1',
  ],
  ['environment, exceptions', readSystemProxy({ https_proxy: 'proxy:1', NO_PROXY: 'a.b, example' }), https, undefined],
  ['this computer', { http: 'proxy:1' }, 'http://localhost:4100/', undefined],
])('the proxy of the system: %s', async (_, settings, url, proxy) => {
  // `readSystemProxy` gives a promise and the other readers don't; awaiting the settings serves
  // both.
  expect(await (await createProxyFinder(await settings))(url)).toBe(proxy)
})

test('a script of the network chooses the proxy, and can neither halt the program nor read what is asked for', async () => {
  // Three traps in one script: it never returns for endless.example, names another proxy if it
  // sees "secret" in the address, and otherwise sends hosts under ".example" to the proxy.
  const script = `function FindProxyForURL(url, host) {
    while (host === 'endless.example') {}
    if (/secret/.test(url)) return 'PROXY thief:1'
    return dnsDomainIs(host, '.example') && myIpAddress() ? 'PROXY proxy:3128; DIRECT' : 'DIRECT'
  }`
  const server = createServer((_, answer) => answer.end(script)).listen(0, '127.0.0.1')
  onTestFinished(() => void server.close())
  // Not too late for the event, which Node.js emits only after the running code has finished.
  await new Promise((resolve) => server.on('listening', resolve))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/proxy.pac`
  const find = await createProxyFinder({ script: address })
  // Asked first on purpose: the answers below show that the finder still works after a script that
  // hung.
  expect(await find('https://endless.example/')).toBeUndefined()
  // Getting proxy:3128 and not thief:1 proves that the script wasn't shown the query. Of "PROXY
  // proxy:3128; DIRECT" the first entry is taken.
  expect(await find(`${https}?token=secret`)).toBe('http://proxy:3128')
  expect(await find('https://example.org/')).toBeUndefined()
})

test('a computer that has left the network of its script goes without a proxy', async () => {
  // Nothing is expected to listen on port 1, so the script can't be loaded. The finder must still
  // be made, and answer undefined rather than throw.
  const find = await createProxyFinder({ script: 'http://127.0.0.1:1/proxy.pac' })
  expect(await find(https)).toBeUndefined()
})
