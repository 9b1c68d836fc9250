/*
 * Points a running host at servers that the scenarios start themselves and checks what may cross
 * the network: cookies, sign-ins, pictures, files, certificates and downloads. `serve` takes a
 * request handler and gives back an address, which windows and `host.net.request` then visit.
 * Where a handler echoes its request, the body or title read later shows what the client really
 * sent. Listeners and target folders are set before the navigation that needs them, because an
 * event that fires earlier would be missed.
 */
import { readdir, readFile } from 'node:fs/promises'
import { createServer } from 'node:https'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { describe, onTestFinished, vi } from 'vitest'
import { expect, hostScenario } from '../support/hostHarness.ts'
import { listen } from '../support/listen.ts'
import { loaded } from '../support/loaded.ts'

describe('network', () => {
  hostScenario('a sign-in by main signs the windows in, and out', async ({ host, serve }) => {
    // The server remembers nobody: its body is the request's own cookie header, or `nobody`
    // without one, so reading a body shows which cookies went out.
    const site = await serve((request, response) => {
      // `session` has no lifetime and ends with the browser session, while `computer` has a
      // `Max-Age` of an hour. The later `clearSession` check rests on this difference.
      if (request.url === '/login') response.setHeader('set-cookie', 'session=abc; Path=/; HttpOnly; SameSite=Lax')
      if (request.url === '/computer') response.setHeader('set-cookie', 'computer=7; Path=/; Max-Age=3600')
      if (request.url === '/logout') response.setHeader('set-cookie', 'session=; Path=/; HttpOnly; Max-Age=0')
      response.setHeader('content-type', 'text/html').end(request.headers.cookie ?? 'nobody')
    })
    await host.net.request({ method: 'POST', url: `${site}/login`, json: {} })
    expect((await host.net.request({ url: site })).body).toBe('session=abc')

    // The window itself has sent no sign-in. It can show `session=abc` only if it shares its
    // cookies with `host.net`.
    const window = await host.windows.open('web', site, { kind: 'online' })
    await loaded(window.page)
    expect(await window.page.evaluate('document.body.innerText')).toBe('session=abc')
    // `HttpOnly` keeps the cookie from the page's scripts, although the page's own request has
    // just carried it.
    expect(await window.page.evaluate('document.cookie')).toBe('')

    await host.net.request({ method: 'POST', url: `${site}/logout` })
    expect((await host.net.request({ url: site })).body).toBe('nobody')

    await host.net.request({ method: 'POST', url: `${site}/login` })
    await host.net.request({ url: `${site}/computer` })
    await host.cookies.clearSession(site)
    expect(await host.cookies.get(site)).toEqual([{ name: 'computer', value: '7' }])
    // `loaded` is called before `reload`, so that the wait is in place when the new document
    // arrives and can't mistake the old one for it.
    await Promise.all([loaded(window.page), window.page.reload()])
    expect(await window.page.evaluate('document.body.innerText')).toBe('computer=7')

    // Both names reach the same server, but cookies belong to a host name, so one server can play
    // two sites.
    const elsewhere = site.replace('127.0.0.1', 'localhost')
    for (const path of ['login', 'computer']) await host.net.request({ url: `${elsewhere}/${path}` })
    expect(await host.cookies.get(elsewhere)).toHaveLength(2)
    await host.cookies.clearOtherSites(site)
    expect([await host.cookies.get(elsewhere), await host.cookies.get(site)]).toEqual([
      [],
      [{ name: 'computer', value: '7' }],
    ])
  })

  hostScenario("main answers a server's sign-in, but not that of a stranger's picture", async ({ host, serve }) => {
    const stranger = await serve((_, response) => {
      response.writeHead(401, { 'www-authenticate': 'Basic realm="Your password"' }).end()
    })
    const site = await serve((request, response) => {
      // `slice(6)` cuts off `Basic ` and leaves the base64 of `name:password`. Without the header
      // this gives an empty text, which doesn't match, so the first visit gets the 401.
      const credentials = Buffer.from(request.headers.authorization?.slice(6) ?? '', 'base64').toString()
      response.setHeader('content-type', 'text/html')
      if (credentials === 'ada:secret')
        response.end(`<title>in</title><img src="${stranger.replace('127.0.0.1', 'localhost')}">`)
      else response.writeHead(401, { 'www-authenticate': 'Basic realm="School"' }).end('<title>out</title>')
    })
    const asked: string[] = []
    // Each question is noted before it is answered, so one from the stranger's realm would show up
    // as a second entry in `asked`.
    host.signIn.on(({ id, windowId, source, origin, realm }) => {
      asked.push(`${windowId} ${source} ${origin} ${realm}`)
      host.signIn.answer(id, 'ada', 'secret')
    })
    const window = await host.windows.open('protected', site, { kind: 'online' })
    await loaded(window.page)
    expect(await window.page.evaluate('document.title')).toBe('in')
    expect(asked).toEqual([`protected server ${site} School`])
  })

  hostScenario('our own pages show the pictures of the web that main lets them', async ({ open, serve }) => {
    const photo = Buffer.from('R0lGODdhAQABAIAAAP///////ywAAAAAAQABAAACAkQBADs=', 'base64')
    // The path picks the answer: names ending in `photo` get a GIF with the path appended to its
    // bytes, the others a drawing 9 wide that carries the path as its title.
    const site = await serve(({ url = '' }, response) => {
      const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><title>${url}</title></svg>`
      const isPhoto = url.endsWith('photo')
      response.setHeader('content-type', isPhoto ? 'image/gif' : 'image/svg+xml')
      // An array sends the header twice, with two types that contradict each other, in place of
      // the single one set above.
      if (url.endsWith('-typed-twice')) response.setHeader('content-type', ['image/gif', 'image/svg+xml'])
      // A 302 sends the browser on to `/map`. The 300 names the same place but brings a drawing of
      // its own, so a browser that stays with the body would show that.
      if (url === '/moved') response.writeHead(302, { location: '/map' }).end()
      else if (url === '/endless-choice') response.writeHead(300, { location: '/map' }).end(drawing)
      else if (isPhoto) response.end(Buffer.concat([photo, Buffer.from(url)]))
      else response.setHeader('content-encoding', 'gzip').end(gzipSync(drawing))
    })
    const { page } = await open('pictures', 'white', { kind: 'offline' })
    // Failure resolves as well as success. A picture that was refused has a natural width of 0, so
    // a refusal can be compared like any other result and doesn't hang.
    const widthOf = (name: string) =>
      page.evaluate(`new Promise((resolve) => {
        const picture = new Image()
        picture.onload = picture.onerror = () => resolve(picture.naturalWidth)
        picture.src = '${site}/${name}'
      })`)
    // Each key is a path and each value the width it must have: 9 for a drawing, 1 for a photo, 0
    // for a refusal. `endless-photo` and `trusted-endless-photo` get the same kind of answer, yet
    // only the second shows, and `trusted-endless` fails because it is a drawing.
    const widths = {
      map: 9,
      moved: 9,
      endless: 0,
      photo: 1,
      'endless-photo': 0,
      'trusted-endless-photo': 1,
      'trusted-endless': 0,
      'trusted-endless-typed-twice': 0,
      'endless-choice': 0,
    }
    expect(await Promise.all(Object.keys(widths).map(widthOf))).toEqual(Object.values(widths))
  })

  hostScenario('a lesson’s page asks no stranger’s computer for files', async ({ open }) => {
    const { page } = await open('strangers', 'white', { kind: 'offline' })
    // A computer can be named by a word, an IPv4 or an IPv6 address, or behind `./UNC/`, the way
    // Windows writes network shares. Each must be refused before a file is looked for.
    for (const computer of ['stranger', '203.0.113.7', '[2001:db8::7]', './UNC/stranger'])
      await expect(page.load(`file://${computer}/share/a.png`)).rejects.toThrow('ERR_ACCESS_DENIED')
  })

  hostScenario('a site whose certificate nobody vouches for stays closed', async ({ host }) => {
    // One file is passed as both key and certificate, so it has to hold the two.
    const identity = await readFile(join(import.meta.dirname, '../support/unknown-site.pem'))
    const server = createServer({ key: identity, cert: identity }, (_, response) => response.end())
    onTestFinished(() => void server.close())
    const url = `https://127.0.0.1:${await listen(server)}/`
    const window = await host.windows.open('unknown', url, { kind: 'online' })
    // This is null until the browser's warning page has its `#details`, and only then a count of
    // links. The 0 expected below therefore can't come from a page that is still empty.
    const waysOn = `document.querySelector('#details') && document.querySelectorAll('#proceed-link').length`
    await expect.poll(() => window.page.evaluate(waysOn)).toBe(0)
    // Whoever looks for the reason finds it.
    await expect(host.net.request({ url })).rejects.toMatchObject({ code: expect.stringContaining('CERT') })
  })

  hostScenario('a download goes into its folder, whatever path its server names', async ({ open, serve, folder }) => {
    const site = await serve((_, response) => {
      response.setHeader('content-disposition', 'attachment; filename="../../../plan.txt"').end('Monday')
    })
    const window = await open('downloads', 'white')
    // The listener and the folder come before the navigation, which may start the download at
    // once.
    const downloaded = new Promise((resolve) => window.page.onDownload(resolve))
    window.page.saveNextDownloadTo(join(folder, 'plans'))
    await window.page.evaluate(`void (location.href = '${site}/file')`)
    expect(await downloaded).toMatchObject({ state: 'completed' })
    const [name] = await readdir(join(folder, 'plans'))
    // The pattern leaves room for whatever the host puts before the name. What counts is that the
    // file lies directly in `plans`.
    expect(name).toMatch(/plan\.txt$/)
    expect(await readFile(join(folder, 'plans', name!), 'utf8')).toBe('Monday')
  })

  hostScenario('a download that the network swallows half-way has failed after a while', async ({ open, serve }) => {
    // The header promises 1,000,000 bytes, but 5000 are written and the answer is never ended, so
    // the download can neither complete nor see its connection close.
    const site = await serve((_, response) => {
      response.writeHead(200, { 'content-disposition': 'attachment', 'content-length': 1_000_000 })
      response.write(Buffer.alloc(5000))
    })
    const window = await open('swallowed', 'white')
    const ended = vi.fn()
    window.page.onDownload(ended)
    // Only these two timers are faked, and they also run along with real time, so other waiting
    // goes on as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    await window.page.evaluate(`void (location.href = '${site}/film')`)
    await vi.waitUntil(
      async () => {
        // Each try moves the faked clock ten seconds on, so a long patience passes quickly and the
        // scenario needn't know its length.
        await vi.advanceTimersByTimeAsync(10_000)
        return ended.mock.calls.length > 0
      },
      { timeout: 10_000 },
    )
    // The arrays must have equal length, so this also fails if the end is reported twice.
    expect(ended.mock.calls).toMatchObject([[{ state: 'canceled' }]])
  })

  hostScenario(
    'a download from a frame or a new window is that of the page around it',
    async ({ host, serve, folder }) => {
      const site = await serve((request, response) => {
        if (request.url === '/plan')
          response.setHeader('content-disposition', 'attachment; filename="plan.txt"').end('Monday')
        else
          response
            .setHeader('content-type', 'text/html')
            .end('<iframe srcdoc=""></iframe><a href="/plan" target="_blank">Plan</a>')
      })
      const window = await host.windows.open('frames', site, { kind: 'online' })
      await loaded(window.page)
      const files: string[] = []
      window.page.onDownload(({ path }) => files.push(path))
      // The first download starts in the empty frame, the second in the new window that
      // `target="_blank"` asks for. Both must be reported by the page around them.
      const asks = [`frames[0].location.href = '${site}/plan'`, `document.querySelector('a').click()`]
      for (const [index, ask] of asks.entries()) {
        // The folder is set anew for each download. Waiting for `files[index]` before the next
        // round keeps the two apart: first `0/plan.txt`, then `1/plan.txt`.
        window.page.saveNextDownloadTo(join(folder, `${index}`))
        await window.page.evaluate(`void (${ask})`)
        await expect.poll(() => files[index]).toBe(join(folder, `${index}`, 'plan.txt'))
      }
      // The window opened for the link has nothing to show and must go away by itself, which may
      // take a moment.
      await expect.poll(() => host.windows.all().filter(({ id }) => id.startsWith('pop-up'))).toEqual([])
    },
  )
})
