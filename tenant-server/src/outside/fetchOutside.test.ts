import { once } from 'node:events'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { outsideFetcher } from './fetchOutside.ts'

async function startSite() {
  const asked: string[] = []
  const films: ServerResponse[] = []
  const site = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://site')
    asked.push(pathname)
    if (pathname === '/to') response.writeHead(302, { Location: searchParams.get('next') ?? '/to' }).end()
    else if (pathname === '/endless') response.writeHead(200, { 'X-Frame-Options': 'DENY' }).write('a'.repeat(2000))
    else if (pathname === '/film') films.push(response) && response.write('Its beginning')
    else if (pathname !== '/silent') {
      const { authorization = 'anybody', 'user-agent': browser } = request.headers
      response.end(`${authorization} with ${browser}`)
    }
  }).listen(0, '127.0.0.1')
  await once(site, 'listening')
  onTestFinished(() => void site.close().closeAllConnections())
  const { port } = site.address() as AddressInfo
  return { asked, films, port, url: `http://127.0.0.1:${port}` }
}

test('never reaches this machine or its network, by number, name or redirect', async () => {
  const { asked, port, url } = await startSite()
  const hosts =
    '127.0.0.1 localhost 2130706433 0.0.0.0 [::1] [::ffff:127.0.0.1] [::10.0.0.1] [fd00::1] 10.0.0.1 169.254.169.254'
  for (const address of [...hosts.split(' ').map((host) => `http://${host}:${port}/`), 'file:///etc/passwd', 'no']) {
    await expect(outsideFetcher()(address), address).rejects.toThrow('error.address.not.allowed')
  }
  for (const next of [`http://localhost:${port}/`, 'file:///etc/passwd']) {
    await expect(outsideFetcher(['127.0.0.1'])(`${url}/to?next=${next}`)).rejects.toThrow('error.address.not.allowed')
  }
  expect(asked).toEqual(['/to', '/to'])
})

test('follows redirects, and takes its credentials along only within one origin', async () => {
  const [own, other] = [await startSite(), await startSite()]
  const read = async (next: string) => {
    const answer = await outsideFetcher(['127.0.0.1'])(`${own.url}/to?next=${next}`, {
      headers: { Authorization: 'key', 'User-Agent': 'a browser' },
    })
    return [answer.url, String(await answer.bytes())]
  }
  expect(await read('/page')).toEqual([`${own.url}/page`, 'key with a browser'])
  expect(await read(`${other.url}/page`)).toEqual([`${other.url}/page`, 'anybody with a browser'])
})

test('gives up on what is too large, too slow or goes round, and can do with the headers', async () => {
  const { url } = await startSite()
  const fetchOutside = outsideFetcher(['127.0.0.1'])
  const read = async (path: string, request = {}) => (await fetchOutside(url + path, request)).bytes()
  await expect(read('/endless', { limit: 1000 })).rejects.toThrow('error.address.too.large')
  await expect(read('/endless', { timeout: 200 })).rejects.toThrow('error.address.unreachable')
  await expect(read('/silent', { timeout: 200 })).rejects.toThrow('error.address.unreachable')
  await expect(read('/to')).rejects.toThrow('error.address.unreachable')
  expect((await fetchOutside(`${url}/endless`, { headersOnly: true })).headers['x-frame-options']).toBe('DENY')
})

test('gives up on what never begins to answer, and goes on with a slow film', async () => {
  const { url, films } = await startSite()
  const fetchOutside = outsideFetcher(['127.0.0.1'])
  const patient = { timeout: 60_000, patience: 200 }
  const film = await fetchOutside(`${url}/film`, patient)
  await expect(fetchOutside(`${url}/silent`, patient)).rejects.toThrow('error.address.unreachable')
  for (const one of films) one.end(' and its end')
  expect(String(await film.bytes())).toBe('Its beginning and its end')
})
