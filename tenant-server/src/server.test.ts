/*
 * Runs real servers and speaks to them over HTTP or bare sockets, so that a request passes the
 * whole way from connection through routing to answer. Most tests take a server from
 * `startTestServer`; those about a kept file and about closing call `start` themselves, as they
 * need its `close`. What the operator would read is collected in `told`, and users ask through the
 * functions that `signIn` and `visitor` give. Folders are made and filled before the server that
 * serves them starts.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { Agent, get, request } from 'node:http'
import { connect } from 'node:net'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lookUpWhileBusy } from '#common/testLookup.ts'
import { LEGAL_PATHS } from '#foundation/constants/LEGAL_PATHS.ts'
import { resource } from './http/resource.ts'
import { renameSchool } from './resources/configuration/school.ts'
import { seedDemoSchool } from './seed/demoSchool.ts'
import { start } from './server.ts'
import { type Ask, startTestServer, temporaryFolder } from './testServer.ts'

// Without a web folder there is no start page, so `/student` is redirected here, while further
// down it is a page of its own. The query must stand before the hash, or the browser would count
// it as part of the hash: `/student?lang=de-DE` becomes `/orvanta/?lang=de-DE#!/roster`.
test.each([
  ['/', '/orvanta/'],
  ['/?lang=de-DE', '/orvanta/?lang=de-DE'],
  ['/orvanta?lang=de-DE', '/orvanta/?lang=de-DE'],
  ['/student', '/orvanta/#!/roster'],
  ['/join/math5', '/orvanta/#!/roster/math5'],
  ['/student?lang=de-DE', '/orvanta/?lang=de-DE#!/roster'],
])('%s leads to %s', async (from, to) => {
  const { url } = await startTestServer()
  // Followed redirects would hide the `location` header that is compared here.
  const response = await fetch(url + from, { redirect: 'manual' })
  expect(response.headers.get('location')).toBe(to)
})

test('lets browsers and proxies end a connection that they have kept for a minute', async () => {
  const { url } = await startTestServer()
  const { headers } = await fetch(url, { redirect: 'manual' })
  // Node announces its keep-alive time in whole seconds, so 75,000 milliseconds are read as 75. A
  // missing header gives NaN, which is not greater than 60 and fails the test too.
  expect(Number(/^timeout=(\d+)/.exec(headers.get('keep-alive') ?? '')?.[1])).toBeGreaterThan(60)
})

test('answers all whom a proxy sends over one kept connection, and ends one that waits for no answer', async () => {
  const { url, told } = await startTestServer()
  // One socket at most makes the 50 requests queue for the same connection, each sent after the
  // answer before it.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 })
  onTestFinished(() => agent.destroy())
  const ask = () =>
    new Promise((resolve, reject) => {
      // An answer must be read to its end, here by `resume`, before the agent gives its socket to
      // the next request. Without it the second of the 50 would wait forever.
      get(`${url}/fundara/request/ping`, { agent }, (answer) => resolve(answer.resume().statusCode)).on('error', reject)
    })
  expect(await Promise.all(Array.from({ length: 50 }, ask))).toEqual(Array(50).fill(200))
  expect(told).toEqual([])

  const { hostname, port } = new URL(url)
  // The server breaks this connection off, which may reach the client as an error. Without a
  // listener, that error would end the test run.
  const flood = connect(Number(port), hostname).on('error', () => {})
  const ping = 'GET /fundara/request/ping HTTP/1.1\r\nHost: school\r\n\r\n'
  let answers = ''
  flood.on('data', (piece) => {
    answers += piece
  })
  // The requests are written without waiting for answers. A burst of 25 is still answered in full,
  // and its answers are awaited first, so that the 500 after it begin with nothing outstanding.
  flood.write(ping.repeat(25))
  await vi.waitFor(() => expect(answers.match(/HTTP\/1\.1 200/g)).toHaveLength(25))
  flood.write(ping.repeat(500))
  await new Promise((resolve) => flood.once('close', resolve))
  // The list is compared as a whole: the 50 patient requests and the burst of 25 add no line, and
  // the flood adds exactly one, however many of its requests were left.
  expect(told).toEqual([expect.stringContaining('waits for no answer')])
})

test('has a page for each legal link, with the school’s name as plain text', async () => {
  const { url, db } = await startTestServer()
  renameSchool(db, 'Hill & <b>Dale</b>')
  // No legal text has been published here, so each path falls back to a page that names the
  // school. The ampersand and the angle brackets must arrive as numeric entities: `&` as `&#38;`,
  // `<` as `&#60;`.
  for (const path of Object.values(LEGAL_PATHS)) {
    const page = await (await fetch(url + path)).text()
    expect(page).toContain('Hill &#38; &#60;b&#62;Dale&#60;/b&#62; has not published')
  }
})

test('serves the web application, its named-by-content files for good, and nothing outside its folder', async () => {
  const folder = temporaryFolder()
  const web = join(folder, 'web')
  mkdirSync(join(web, 'assets'), { recursive: true })
  // This lies one level above the served folder, where the paths with dots below try to reach it.
  writeFileSync(join(folder, 'school.sqlite'), 'secret')
  writeFileSync(join(web, 'about.html'), '<title>Orvanta</title>')
  writeFileSync(join(web, 'assets', 'index-1a2b.js'), 'let lesson = 1\n'.repeat(1000))
  const earlier = join(folder, 'earlier')
  mkdirSync(join(earlier, 'assets'), { recursive: true })
  // Of an earlier version only what lies in `assets` may be served. This page exists on the disk,
  // but must be answered with 404.
  writeFileSync(join(earlier, 'old.html'), '')
  writeFileSync(join(earlier, 'assets', 'index-0z9y.js'), 'let lesson = 0')
  const { url } = await startTestServer({ webFolder: web, earlierWebFolders: [earlier] })

  const about = await fetch(`${url}/orvanta/about.html?lang=en-US`)
  expect(await about.text()).toBe('<title>Orvanta</title>')
  expect(about.headers.get('cache-control')).toBe('no-cache')
  // With `If-None-Match`, `fetch` adds `Cache-Control: no-cache` by itself unless the header is
  // given, and that asks for a fresh answer. `max-age=0` lets the server compare the tag and
  // answer 304.
  const known = { 'If-None-Match': about.headers.get('etag') ?? '', 'Cache-Control': 'max-age=0' }
  expect((await fetch(`${url}/orvanta/about.html`, { headers: known })).status).toBe(304)

  // The client accepts both encodings, and Brotli must win.
  const script = await fetch(`${url}/orvanta/assets/index-1a2b.js`, { headers: { 'Accept-Encoding': 'gzip, br' } })
  expect(Object.fromEntries(script.headers)).toMatchObject({
    'content-type': 'text/javascript; charset=utf-8',
    'content-encoding': 'br',
    'cache-control': 'public, max-age=31536000, immutable',
  })
  // `fetch` has unpacked the text by now: 1000 lines of 15 characters each.
  expect(await script.text()).toHaveLength(15_000)
  // A page that was open during an update goes on with its own version.
  expect(await (await fetch(`${url}/orvanta/assets/index-0z9y.js`)).text()).toBe('let lesson = 0')

  // `%2f` is an encoded slash and `%5c` an encoded backslash, which must not become separators
  // that lead upwards. The last two are a folder and a page of the earlier version.
  for (const path of [
    '/orvanta/../school.sqlite',
    '/orvanta/..%2fschool.sqlite',
    '/orvanta/..%5cschool.sqlite',
    '/orvanta/assets',
    '/orvanta/old.html',
  ]) {
    // The path is compared along with the status so that a failure tells which one it was.
    expect({ path, status: await rawStatus(url, path) }).toEqual({ path, status: 404 })
  }
})

test('the web application’s document brings what its page asks first, for its own user and as text only', async () => {
  const web = temporaryFolder()
  writeFileSync(join(web, 'index.html'), '<head><title>Orvanta</title></head><body></body>')
  const { url, db, signIn, visitor } = await startTestServer({ webFolder: web })
  renameSchool(db, '</script><script>alert(1)</script>')
  const open = async (ask: Ask) => {
    // The dots lead out of the REST root, so the page is asked for in the name of this user.
    const answer = await ask.download('/../orvanta/')
    const html = await answer.text()
    // The data must be in the last script of the body. If it is missing, `json` stays empty and
    // `JSON.parse` throws, which fails the test.
    const [, json = ''] =
      /<script type="application\/json" id="[^"]+"[^>]*>(.*?)<\/script><\/body>\s*$/.exec(html) ?? []
    return { json: JSON.parse(json), cached: answer.headers.get('cache-control') }
  }
  const teacher = await signIn('teacher')
  const { json, cached } = await open(teacher)
  // The document holds answers meant for one user, so no cache may keep it.
  expect(cached).toBe('no-store')
  expect(json).toMatchObject({
    'POST /login/user': { status: 200, body: { data: { userLoginId: 'teacher' } } },
    'POST /config/findTenantFeatureDetails': { body: { data: { tenantName: '</script><script>alert(1)</script>' } } },
    'GET /request/headers': { status: 200 },
  })
  // `fetch` sends the angle brackets as `%3C` and `%3E`, and the page must leave them so inside
  // its script: decoded, `</script>` would end it early.
  const student = await (await fetch(`${url}/student?lang=</script><b>`, { redirect: 'manual' })).text()
  expect(student).toContain(`history.replaceState(null, '', "/orvanta/?lang=%3C/script%3E%3Cb%3E#!/roster")`)
  // A visitor's refused call is brought along as well, as an answer with status 401.
  expect((await open(visitor())).json['POST /login/user']).toMatchObject({
    status: 401,
    body: { errorMsgKeys: ['NOT_LOGGED_IN'] },
  })
})

test('the students’ own address is drawn in their language before the application’s code is fetched', async () => {
  const web = temporaryFolder()
  // These tags would fetch the application's code. In the page they must come last, inside a
  // `<template>`, whose content a browser neither loads nor runs until it is taken out.
  const code = '<link rel="modulepreload" href="./boot.js"><script type="module" src="./index.js"></script>'
  writeFileSync(join(web, 'index.html'), `<head>${code}</head><body><div id="root"></div></body>`)
  const { url, signIn, visitor } = await startTestServer({ webFolder: web })
  const open = async (headers: Record<string, string>, query = '') =>
    (await fetch(`${url}/student${query}`, { headers })).text()

  const german = await open({ 'Accept-Language': 'de-DE,en;q=0.5' })
  expect(german).toMatch(
    /lang="de" dir="ltr">[\s\S]*Klassencode[\s\S]*<a href[\s\S]*<div id="root">[\s\S]*"orvanta-start-answers"[\s\S]*<template><link rel="module/,
  )
  // Two pieces mean that the tags occur once: they were moved out of the head, not copied.
  expect(german.split(code)).toHaveLength(2)
  // A language in the address goes before the one that the browser asks for.
  expect(await open({ 'Accept-Language': 'de' }, '?lang=zh-CN')).toContain('lang="zh-CN"')
  const student = await signIn('student1')
  const signedIn = await (await student.download('/../student')).text()
  expect(signedIn).not.toContain('role=student')
  expect(signedIn).toContain('Signed in as Amara Novak')
  // The home page is drawn for teachers and visitors; students go on from it to their classes, under the same menu.
  const home = async (ask: Ask) => (await ask.download('/../orvanta/')).text()
  // Six pieces mean five links, for teachers and visitors alike.
  for (const ask of [await signIn('teacher'), visitor()])
    expect((await home(ask)).split('class="ov-quicklink ')).toHaveLength(6)
  const ofStudent = await home(student)
  expect([ofStudent.includes('navicon'), ofStudent.includes('<h2>')]).toEqual([true, false])
})

/** The status for a path exactly as written: `fetch` would resolve its dots. */
function rawStatus(url: string, path: string): Promise<number | undefined> {
  // The answer's body is thrown away, as only the status counts, but it has to be drained for the
  // connection to come free.
  return new Promise((resolve, reject) => {
    const sent = request(url, { path }, (response) => {
      response.resume()
      resolve(response.statusCode)
    })
    sent.on('error', reject).end()
  })
}

test('keeps a school in its file, and never puts the demo school over it', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const first = await start({ file })
  expect(await seedDemoSchool({ ...first, password: 'marble42', passwordCost: 4 })).toBe(true)
  // The file has to be closed before a second server opens it.
  await first.close()

  const { db, files, close } = await start({ file })
  onTestFinished(close)
  // Even a school with a single account left counts as one, so seeding must return false and add
  // nobody.
  db.run("DELETE FROM account WHERE login <> 'admin'")
  expect(await seedDemoSchool({ db, files, password: 'pebble17', passwordCost: 4 })).toBe(false)
  expect(db.all('SELECT login FROM account')).toEqual([{ login: 'admin' }])
})

test('scenarios can end sessions, make a path fail or wait, and read which paths nobody serves', async () => {
  const { signIn, url } = await startTestServer({ developmentControls: true })
  const control = async (path: string, body?: object) => {
    // A body makes it a POST, even the empty object that `/expire` gets; without one it is a GET.
    const sent = { method: body ? 'POST' : 'GET', body: body && JSON.stringify(body) }
    return ((await (await fetch(`${url}/__dev${path}`, sent)).json()) as { data: unknown }).data
  }
  const ask = await signIn('teacher')
  await control('/fail', { path: '/login/user', status: 409, body: { errorMsgKeys: ['error.planned'] } })
  // The doubled slash must still meet the failure planned for `/login/user`. The failure is used
  // up by one request, so the next is answered with 200.
  expect(await ask('POST //login/user')).toMatchObject({ status: 409, errorMsgKeys: ['error.planned'] })
  expect((await ask('POST /login/user')).status).toBe(200)

  await control('/delay', { path: '/request/ping', milliseconds: 50 })
  const asked = performance.now()
  await ask('GET /request/ping')
  // Five milliseconds less than the delay leave room for the rounding of timers.
  expect(performance.now() - asked).toBeGreaterThan(45)

  await ask('GET /nowhere')
  expect(await control('/log')).toEqual([{ kind: 'unknown-path', text: 'GET /nowhere' }])

  await control('/expire', {})
  // An ended session is told apart from none at all, for which a visitor hears `NOT_LOGGED_IN`.
  expect((await ask('POST /login/user')).errorMsgKeys).toEqual(['SESSION_INVALID'])
})

test('a server without development controls has none', async () => {
  const { url } = await startTestServer()
  expect((await fetch(`${url}/__dev/expire`, { method: 'POST' })).status).toBe(404)
})

test('ends only when what it was answering no longer writes', async () => {
  const steps: string[] = []
  // The route puts the real function here once it runs, so `finish` may be called only after
  // `begun` has been noted.
  let finish = () => {}
  const slow = resource({
    'GET /test/slow': {
      access: 'public',
      answer: async ({ files }) => {
        steps.push('begun')
        await new Promise<void>((resolve) => {
          finish = resolve
        })
        files.add('late', { type: 'text/plain', name: 'late.txt' })
        steps.push('written')
      },
    },
  })
  const { url, close } = await start({ moreResources: [slow] })
  const broken = fetch(`${url}/fundara/test/slow`).catch(() => steps.push('broken off'))
  await expect.poll(() => steps).toEqual(['begun'])
  // `close` breaks the connections off at once, which rejects the fetch, and then waits up to five
  // seconds for answers under way. Only then does it close the files and the database, which the
  // late `files.add` still needs.
  const ended = close().then(() => steps.push('ended'))
  await broken
  finish()
  await ended
  expect(steps).toEqual(['begun', 'broken off', 'written', 'ended'])
})

test('a busy school reaches a service whose name has a second address, too', async () => {
  const { url } = await startTestServer()
  // The server has to be started first: `start` raises the time that Node gives each address of a
  // name, for the whole process, from a quarter of a second to 2.5 seconds.
  lookUpWhileBusy()
  await expect(fetch(url)).resolves.toBeInstanceOf(Response)
})
