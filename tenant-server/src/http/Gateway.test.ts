/*
 * Sends requests to a running server and checks how it routes, reads, limits, queues and answers
 * them; one test builds a Router directly. Many tests add routes of their own, which count their
 * calls or wait on a promise, so that requests can be held at work and counted. Such a promise
 * must be resolved before the held answers are awaited. startGateway serves the rows below and
 * collects what the server writes, startCrowd keeps many connections open, and startSending begins
 * requests whose bodies come later.
 */
import { once } from 'node:events'
import { readdirSync } from 'node:fs'
import { IncomingMessage, request } from 'node:http'
import { connect } from 'node:net'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { setImmediate } from 'node:timers/promises'
import { gunzipSync } from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { z } from 'zod'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { REQUEST_HEADERS } from '../../contract/paths.ts'
import { type ServerOptions, start } from '../server.ts'
import { formWith, PASSWORD, startTestServer, temporaryFolder } from '../testServer.ts'
import { compareNames } from './compareNames.ts'
import { answer, page } from './envelope.ts'
import { line } from './fields.ts'
import { LongJson } from './LongJson.ts'
import { refusal } from './refusal.ts'
import { resource } from './resource.ts'
import { Router } from './router.ts'

/**
 * Most rows give back what they were given, so the answer shows which one was chosen and how it
 * read its input. Where a fixed path and one with a parameter both fit, as for /chore/status, the
 * fixed one must win although it stands second.
 */
const rows = resource({
  'GET /chore/:jobId': { access: 'public', answer: ({ params }) => `job ${params.jobId}` },
  'GET /chore/status': { access: 'public', answer: () => 'all jobs' },
  'GET /:type/ranks/:id': { access: 'public', answer: ({ params }) => params },
  'GET /role/ranks/all': { access: 'public', answer: () => 'all roles' },
  'GET /pet/:id': { access: 'public', answer: ({ params }) => params.id || 'own' },
  'GET /sheet': { access: 'public', query: { id: line }, answer: ({ query }) => query.id },
  'POST /note': { access: 'public', body: { text: line.optional() }, answer: ({ body }) => body.text },
  'POST /notes/:id': { access: 'public', body: { text: line, size: z.number() }, answer: ({ body }) => body },
  'POST /deck': {
    access: 'public',
    limit: 200_000,
    body: {
      cards: z.array(z.object({ name: z.string().max(5), size: z.number().optional() })),
      cover: z.unknown().optional(),
    },
    // Leaves out the cover, which only makes requests long or deeply nested.
    answer: ({ body }) => body.cards,
  },
  'DELETE /note': { access: 'public', body: { id: line }, answer: ({ body }) => body.id },
  'PUT /avatar': { access: 'public', answer: ({ text }) => text },
  'GET /page': { access: 'public', answer: () => page(['c'], { pageNumber: 1, pageSize: 2 }, 3) },
  'GET /beside': { access: 'public', answer: () => answer({ id: 'a' }, { id: 'a' }) },
  'POST /taken': {
    access: 'public',
    // The name given to at comes back as the key in fieldLevelErrorMsgKeys.
    answer: () => {
      throw refusal(409, 'error.name.taken').at('username')
    },
  },
  'POST /broken': {
    access: 'public',
    // A plain Error instead of a refusal: the client must get error.internal and not this message.
    answer: () => {
      throw new Error('no such column')
    },
  },
  'GET /elsewhere/:id': { access: 'public', outsideRoot: true, answer: ({ params }) => params.id },
  'GET /sender': { access: 'public', answer: ({ address, origin }) => [address, new URL(origin).protocol] },
  'POST /names': { access: 'public', answer: async () => () => ['Öberg', 'Zorn'].sort(compareNames) },
  'GET /private': { access: 'signed-in', answer: () => 'secret' },
})

async function startGateway() {
  const told: string[] = []
  const allowedOrigins = ['http://localhost:3000']
  const { url, close } = await start({ moreResources: [rows], allowedOrigins, write: (text) => told.push(text) })
  // Closes the server also when the test fails.
  onTestFinished(close)
  const port = Number(new URL(url).port)
  // The parameter is a method and a path in one string, and hides the request imported from
  // node:http.
  const ask = async (request: string, body?: string, headers: Record<string, string> = {}) => {
    const [method, path] = request.split(' ')
    const response = await fetch(`http://127.0.0.1:${port}/fundara${path}`, {
      method,
      body,
      headers: { 'Content-Type': 'application/json', ...headers },
    })
    const text = await response.text()
    // An answer without a body can't be parsed as JSON, so it gives only its status and headers.
    return { status: response.status, headers: response.headers, ...(text ? JSON.parse(text) : {}) }
  }
  return { ask, told, port }
}

test('reads requests as the clients send them', async () => {
  const { ask } = await startGateway()
  // Doubled slashes count as one, %2F stays within its parameter, and a second question mark
  // belongs to the value. A null counts as a field left out, "12" becomes a number and 7 a text
  // where the row asks for them, and unknown fields are dropped. The 70,000 brackets at the end
  // stand within a text, so they are no nesting, and they fit the limit that /deck sets.
  const cases: [request: string, body: string | undefined, data: unknown][] = [
    ['GET //chore//status', undefined, 'all jobs'],
    ['GET /chore/7', undefined, 'job 7'],
    ['GET /role/ranks/all', undefined, 'all roles'],
    ['GET /role/ranks/5', undefined, { type: 'role', id: '5' }],
    ['GET /pet/', undefined, 'own'],
    ['GET /pet/a%2Fb', undefined, 'a/b'],
    ['GET /sheet?id=7?imageScale=small', undefined, '7?imageScale=small'],
    ['POST /note', undefined, null],
    ['POST /note', '{"text":null}', null],
    ['DELETE /note', '{"id":"7"}', '7'],
    ['PUT /avatar', 'https://school.test/me.png', 'https://school.test/me.png'],
    ['POST /notes/1', '{"text":"a","size":"12","extra":true}', { text: 'a', size: 12 }],
    ['POST /deck', '{"cards":[{"name":7,"size":null}]}', [{ name: '7' }]],
    ['POST /deck', `{"cards":[],"cover":"${'['.repeat(70_000)}"}`, []],
  ]
  for (const [request, body, data] of cases) {
    const answered = await ask(request, body)
    // The request stands on both sides so that a failure names its case.
    expect({ request, status: answered.status, data: answered.data }).toEqual({ request, status: 200, data })
  }
})

test('turns requests down with keys that the clients read', async () => {
  const { ask, told } = await startGateway()
  // Without a limit of its own, /note refuses 70,000 letters. The cover alone fills the 200,000 of
  // /deck, so the JSON around it goes beyond. The 200 nested lists are short enough, and cover
  // takes any value, yet such depth is refused as well.
  const cases: [request: string, body: string | undefined, status: number, key: string][] = [
    ['GET /nowhere', undefined, 400, 'error.not.implemented'],
    ['GET /%', undefined, 400, 'error.invalid.request'],
    ['POST /note', '{"text":', 400, 'error.invalid.request'],
    ['POST /notes/1', '{"text":"a"}', 400, 'error.invalid.request'],
    ['POST /note', `{"text":"${'a'.repeat(70_000)}"}`, 400, 'error.request.too.large'],
    ['POST /deck', `{"cards":[],"cover":"${'a'.repeat(200_000)}"}`, 400, 'error.request.too.large'],
    ['POST /deck', `{"cards":[],"cover":${'['.repeat(200)}${']'.repeat(200)}}`, 400, 'error.invalid.request'],
    ['POST /taken', undefined, 409, 'error.name.taken'],
    ['GET /private', undefined, 401, 'NOT_LOGGED_IN'],
    ['POST /broken', undefined, 500, 'error.internal'],
  ]
  for (const [request, body, status, key] of cases) {
    expect(await ask(request, body)).toMatchObject({ status, data: null, errorMsgKeys: [key] })
  }
  expect((await ask('POST /taken')).fieldLevelErrorMsgKeys).toEqual([{ username: 'error.name.taken' }])
  // The number 1 is read as a text of one letter and passes, while "too long" has eight letters
  // where five are allowed. The key counts cards from 0.
  expect((await ask('POST /deck', '{"cards":[{"name":1},{"name":"too long"}]}')).fieldLevelErrorMsgKeys).toEqual([
    { 'cards.1.name': 'error.request.too.large' },
  ])
  // Only the unknown path and the fault are written down; the other refusals leave no line.
  expect(told).toEqual([expect.stringContaining('unknown-path'), expect.stringContaining('fault')])
})

test('a host that is no address is wrong input', async () => {
  const { port } = await startGateway()
  // No port is higher than 65535, so this host makes no valid URL. It has to end as wrong input
  // instead of an internal fault.
  const headers = { Host: 'a:99999' }
  const [answered] = await once(request({ port, path: '/fundara/sender', headers }).end(), 'response')
  // Nobody reads the body here, and resume lets it drain so that the connection isn't held up.
  expect(answered.resume().statusCode).toBe(400)
})

test('puts the place in a longer list, or what a client reads at the top, beside the data', async () => {
  const { ask } = await startGateway()
  // Pages count from 0: three elements at two a page make two pages, and page 1 is the last, with
  // one element.
  expect(await ask('GET /page')).toMatchObject({
    data: ['c'],
    totalElements: 3,
    totalPages: 2,
    currentPageNumber: 1,
    firstPage: false,
    lastPage: true,
    hasPreviousPage: true,
    hasNextPage: false,
  })
  expect(await ask('GET /beside')).toMatchObject({ data: { id: 'a' }, id: 'a' })
})

test.each([
  ['sv', ['Zorn', 'Öberg']],
  ['de', ['Öberg', 'Zorn']],
])('sorts names by the alphabet of a page in "%s", after long work too', async (language, names) => {
  const { ask } = await startGateway()
  // Swedish puts Ö behind Z, German beside O. The row returns a function that sorts after its
  // asynchronous part, and compareNames is told no language, so that of the request must still be
  // known by then.
  expect((await ask('POST /names', undefined, { 'Accept-Language': language })).data).toEqual(names)
})

test('a row can lie outside the root of the REST calls', async () => {
  const { ask } = await startGateway()
  // fetch resolves the two dots before it sends, so the server sees /elsewhere/7 without the root.
  // The next call has the root and must not find the row.
  expect((await ask('GET /../elsewhere/7')).data).toBe('7')
  expect((await ask('GET /elsewhere/7')).errorMsgKeys).toEqual(['error.not.implemented'])
})

test.each([
  ['in one piece', () => 'leaf '.repeat(4000)],
  ['piece by piece', () => new LongJson(() => [JSON.stringify('leaf '.repeat(4000))])],
])('a long answer is compressed %s, and its length tells nobody whose guess stands in it', async (_, answer) => {
  const more = resource({ 'GET /long': { access: 'public', answer } })
  const { url } = await startTestServer({ moreResources: [more] })
  // Uses node:http because fetch would unpack the answer by itself and hide how many bytes came.
  const load = async (encoding: string) => {
    const [response] = await once(
      request(`${url}/fundara/long`, { headers: { 'Accept-Encoding': encoding } }).end(),
      'response',
    )
    const bytes = await buffer(response as IncomingMessage)
    const isPacked = response.headers['content-encoding'] === 'gzip'
    // The template turns either buffer into text, so packed and plain answers are compared alike.
    expect(JSON.parse(`${isPacked ? gunzipSync(bytes) : bytes}`).data).toBe('leaf '.repeat(4000))
    return bytes.length
  }
  const lengths = await Promise.all(Array.from({ length: 10 }, () => load('gzip, deflate')))
  // Packed, the 20,000 letters take less than a twentieth of their length.
  expect(Math.max(...lengths)).toBeLessThan(1000)
  // Ten answers with the same content must come in at least two lengths, so something besides the
  // content has to vary them.
  expect(new Set(lengths).size).toBeGreaterThan(1)
  // A client that takes no gzip gets the letters as they are.
  expect(await load('identity')).toBeGreaterThan(10_000)
})

test('lets only its own pages and named origins in', async () => {
  const { ask, port } = await startGateway()
  const cases: [origin: string, status: number, cors: string | null][] = [
    [`http://127.0.0.1:${port}`, 200, null],
    [`http://localhost:${port}`, 200, `http://localhost:${port}`],
    ['http://localhost:3000', 200, 'http://localhost:3000'],
    ['http://localhost:3001', 403, null],
    ['https://elsewhere.test', 403, null],
    ['null', 403, null],
  ]
  for (const [origin, status, cors] of cases) {
    const posted = await ask('POST /note', undefined, { Origin: origin })
    // A browser may ask by OPTIONS first and then checks the answer proper too, so both must name
    // the same origin.
    const preflight = await ask('OPTIONS /note', undefined, { Origin: origin })
    const allowed = [posted, preflight].map(({ headers }) => headers.get('access-control-allow-origin'))
    expect({ origin, status: posted.status, allowed }).toEqual({ origin, status, allowed: [cors, cors] })
  }
})

test('takes no client that goes away for a fault of its own', async () => {
  const { ask, told, port } = await startGateway()
  const socket = connect(port, '127.0.0.1')
  // Announces nine bytes and sends four, so the server is left waiting for the rest.
  socket.write('POST /fundara/note HTTP/1.1\r\nHost: a\r\nContent-Length: 9\r\n\r\n{"te')
  // A whole request before and after the break gives the server time to take in the torn one and
  // then to notice its end.
  await ask('POST /note')
  socket.destroy()
  await ask('POST /note')
  expect(told).toEqual([])
})

test("a student's script of a hundred requests leaves others their turn", async () => {
  let atWork = 0
  let most = 0
  const { promise: mayEnd, resolve: end } = withResolvers<void>()
  const slow = resource({
    'GET /slow': {
      access: 'signed-in',
      // Counts the requests between their start and their end, and keeps the highest count. All of
      // them stay at work until end is called.
      answer: async () => {
        most = Math.max(most, ++atWork)
        await mayEnd
        atWork -= 1
      },
    },
    'GET /quick': { access: 'signed-in', answer: () => atWork },
  })
  const { signIn } = await startTestServer({ moreResources: [slow] })
  const student = await signIn('student1')
  const others = [await signIn('student2'), await signIn('teacher')]
  const flood = Promise.all(Array.from({ length: 100 }, () => student('GET /slow')))
  // The other 92 have to wait for a place.
  await vi.waitFor(() => expect(atWork).toBe(8))
  // The quick route answers with the count at that moment, so 8 shows that the others were served
  // while the flood still held its places.
  for (const other of others) expect((await other('GET /quick')).data).toBe(8)
  end()
  expect((await flood).every(({ status }) => status === 200)).toBe(true)
  // Also after the release, waiting requests only took places that had become free.
  expect(most).toBe(8)
})

// The last column names what must get through while twelve requests hang. The first two rows
// differ only in the Accept header: pictures leave room for pages too, whereas behind slow pages
// only a POST is sure of its turn. Tries that share a key count together and also leave room for
// both.
test.each([
  ['the pictures of a document', 'GET /slow', { Accept: 'image/webp,*/*;q=0.8' }, ['POST /quick', 'GET /quick']],
  ['slow pages', 'GET /slow', {}, ['POST /quick']],
  ['the tries of one request', 'POST /slow', { [REQUEST_HEADERS.key]: 'same' }, ['POST /quick', 'GET /quick']],
] as const)("a student's work doesn't wait for %s", async (_, request, headers, work) => {
  const { promise: mayEnd, resolve: end } = withResolvers<void>()
  const slow = { access: 'signed-in', answer: () => mayEnd } as const
  const quick = { access: 'signed-in', answer: () => 'done' } as const
  const more = resource({ 'GET /slow': slow, 'POST /slow': slow, 'GET /quick': quick, 'POST /quick': quick })
  const { signIn } = await startTestServer({ moreResources: [more] })
  const student = await signIn('student1')
  // More than the eight that one student may have at work, so a shared queue would be full.
  const waiting = Array.from({ length: 12 }, () => student(request, undefined, headers))
  // Nothing tells when the waiting requests have reached the server, hence a fixed pause.
  await new Promise((resolve) => setTimeout(resolve, 200))
  for (const question of work) expect((await student(question)).data).toBe('done')
  end()
  await Promise.all(waiting)
})

/** Connections that the server has let in, and a way to ask over all of them at once. */
async function startCrowd(url: string) {
  const connections = Array.from({ length: 40 }, () => connect(Number(new URL(url).port), '127.0.0.1'))
  const ask = () => {
    // HTTP/1.1 keeps a connection open unless told otherwise, so each can carry another request
    // later.
    for (const one of connections) one.write('GET /fundara/work HTTP/1.1\r\nHost: school\r\n\r\n')
    // The first bytes count as the answer. They can't be missed, as events come only after this
    // code has run.
    return Promise.all(connections.map((one) => once(one, 'data')))
  }
  // The first round shows that the server has accepted every connection, so that a later ask
  // measures requests alone. It also calls the work route 40 times.
  await ask()
  return { connections, ask }
}

test('only a few requests begin at a time, so that somebody new is let in while all others ask', async () => {
  let begun = 0
  const work = () => {
    const end = performance.now() + 3
    // Holds the thread that the server shares with the test, as long synchronous work would.
    while (performance.now() < end);
    return ++begun
  }
  const more = resource({ 'GET /work': { access: 'public', answer: work } })
  const { url } = await startTestServer({ moreResources: [more] })
  const { connections, ask } = await startCrowd(url)
  const answered = ask()
  let most = 0
  // The 40 requests of the first round are counted already, so 80 means that the second round has
  // begun too.
  while (begun < 80) {
    const before = begun
    // Lets the event loop go round once; the difference is what began in that turn.
    await setImmediate()
    most = Math.max(most, begun - before)
  }
  await answered
  for (const one of connections) one.destroy()
  // If the server began all that had arrived, a single turn could show up to 40.
  expect(most).toBeLessThan(10)
})

test('what a student has sent counts also when they leave before it is their turn', async () => {
  let kept = 0
  let begun = 0
  const work = () => {
    // Long enough that the crowd's 40 requests take 0.8 seconds, within which the others can send
    // and leave.
    const end = performance.now() + 20
    while (performance.now() < end);
    return ++begun
  }
  const more = resource({
    'GET /work': { access: 'public', answer: work },
    'POST /keep': { access: 'session', answer: () => ++kept },
  })
  const { server, cookie } = await startSending({ moreResources: [more] })
  const { connections, ask } = await startCrowd(server.url)
  // Connected before the queue builds up, so that later only their requests have to wait.
  const { connections: leavers } = await startCrowd(server.url)
  const before = begun
  const answered = ask()
  // Once one more has begun, the second round is being served, and the rest of it stands in the
  // queue.
  await vi.waitFor(() => expect(begun).toBeGreaterThan(before))
  const headers = `Host: school\r\nCookie: ${cookie.join('; ')}\r\nContent-Length: 2`
  // Sends the whole request and closes this side at once, so the sender has left before its turn.
  for (const one of leavers) one.end(`POST /fundara/keep HTTP/1.1\r\n${headers}\r\n\r\n{}`)
  await answered
  for (const one of connections) one.destroy()
  // At least 16 of the 40 must be carried out, though nobody waits for their answers.
  await vi.waitFor(() => expect(kept).toBeGreaterThanOrEqual(16))
  // Those of whom no more was taken in keep no place.
  const student = await server.signIn('student1')
  expect((await student('POST /keep')).status).toBe(200)
})

/** Sends forms and texts piece by piece, as a student who is signed in. */
async function startSending(options: ServerOptions = {}) {
  const server = await startTestServer(options)
  const body = JSON.stringify({ userId: 'student1', password: PASSWORD })
  const headers = { 'Content-Type': 'application/json' }
  const signedIn = await fetch(`${server.url}/fundara/login/submit`, { method: 'POST', headers, body })
  // A client sends back only the name and value of a cookie, so the attributes behind the first
  // semicolon are cut off.
  const cookie = signedIn.headers.getSetCookie().map((one) => one.split(';')[0]!)
  /** Has a request that the server knows of, and whose body is still to come. */
  const begin = async (path: string, type = 'application/json') => {
    // With this header the server answers 100 Continue before the body is sent, which shows that
    // it has read the headers.
    const headers = { Cookie: cookie, 'Content-Type': type, Expect: '100-continue' }
    // Tests destroy these requests halfway. Without a listener the error would end the test run.
    const sending = request(`${server.url}/fundara${path}`, { method: 'POST', headers }).on('error', () => {})
    sending.flushHeaders()
    await once(sending, 'continue')
    return sending
  }
  return { server, cookie, begin }
}

test('takes in only some of what a student sends at once, and waits for none who has gone', async () => {
  const folder = temporaryFolder()
  const { server, begin } = await startSending({ file: join(folder, 'school.sqlite') })
  // Counts the uploads that are being written to disk and aren't complete.
  const arriving = () => readdirSync(join(folder, 'files/incoming')).length
  const uploads = await Promise.all(
    Array.from({ length: 40 }, () => begin('/resource/upload', 'multipart/form-data; boundary=b')),
  )
  // Without the closing boundary the form never ends, so each upload keeps its place.
  const film = '--b\r\nContent-Disposition: form-data; name="file"; filename="a.txt"\r\n\r\nIt was'
  for (const upload of uploads) upload.write(film)
  await vi.waitFor(() => expect(arriving()).toBe(16))
  const student = await server.signIn('student1')
  // The same student's other work goes on meanwhile, and none of the 24 waiting uploads has
  // slipped in.
  expect([(await student('POST /drive/menu')).status, arriving()]).toEqual([200, 16])
  for (const upload of uploads) upload.destroy()
  // Passes only if the broken uploads have freed their places and those still waiting were
  // dropped.
  expect((await student('POST /resource/upload', formWith('It was', 'a.txt'))).status).toBe(200)
})

test("a student's uploads whose connections were lost soon make room for others", async () => {
  const { setTimeout: wait } = IncomingMessage.prototype
  const { server, begin } = await startSending()
  // Shortens the waiting time that the server sets on a request to a hundredth, so that silent
  // uploads are given up while the test runs.
  const hurry = vi.spyOn(IncomingMessage.prototype, 'setTimeout').mockImplementation(function (
    this: IncomingMessage,
    time,
  ) {
    return wait.call(this, time / 100)
  })
  // Takes all 16 places with uploads that send nothing.
  await Promise.all(Array.from({ length: 16 }, () => begin('/resource/upload', 'multipart/form-data; boundary=b')))
  // The mock must stay until each upload has its short time. One that came later would hold its
  // place for the whole of it.
  await vi.waitFor(() => expect(hurry).toHaveBeenCalledTimes(16))
  // The others have their whole time, also on a busy machine.
  hurry.mockRestore()
  const student = await server.signIn('student1')
  expect((await student('POST /resource/upload', formWith('It was', 'a.txt'))).status).toBe(200)
})

test.each([
  ['long texts', 'POST /words', () => 'a'.repeat(100_000)],
  ['files', 'POST /photo', () => formWith('It was', 'a.txt')],
] as const)('takes in only some %s of strangers at once, and still those of another device', async (_, path, write) => {
  const { promise: mayEnd, resolve: end } = withResolvers<void>()
  // Counts the requests that have arrived whole and reached their route. It is never lowered, so
  // it also shows that no more follow while these wait.
  let inHand = 0
  const answer = () => {
    inHand += 1
    return mayEnd
  }
  const rows = resource({
    'POST /words': { access: 'public', limit: 200_000, answer },
    'POST /photo': { access: 'public', upload: {}, answer },
  })
  const ask = (await startTestServer({ moreResources: [rows] })).visitor()
  const sent = Array.from({ length: 40 }, () => ask(path, write()))
  await vi.waitFor(() => expect(inHand).toBe(16))
  // Another device has places of its own, and a short text needs none, so both get through: 16 and
  // 2 make 18.
  sent.push(ask(path, write(), { Cookie: 'orvanta-device=of-a-guest' }), ask('POST /words', 'short'))
  await vi.waitFor(() => expect(inHand).toBe(18))
  end()
  // Once the first are answered, the other 24 get their turn; none was refused for having waited.
  expect((await Promise.all(sent)).every(({ status }) => status === 200)).toBe(true)
})

test('a request that has arrived after its sender was signed out changes nothing', async () => {
  const { server, begin } = await startSending()
  const folder = await begin('/drive/createFolder')
  // The session was valid when the headers came and is gone before the body ends, so it has to be
  // looked up again after that.
  server.db.run('DELETE FROM session')
  folder.end('{"name":"Late"}')
  const [{ statusCode }] = await once(folder, 'response')
  expect([statusCode, server.db.all("SELECT 1 FROM drive_entry WHERE name = 'Late'")]).toEqual([401, []])
})

test('whoever is signed out during long work stores nothing by its last step', async () => {
  const store = vi.fn()
  const signOut = resource({
    'POST /long': {
      access: 'signed-in',
      answer: async ({ db }) => {
        db.run('DELETE FROM session')
        // A returned function is the last step, which the server runs after the asynchronous part.
        // Here it must not be called, as the session is gone by then.
        return store
      },
    },
  })
  const teacher = await (await startTestServer({ moreResources: [signOut] })).signIn('teacher')
  expect([(await teacher('POST /long')).status, store.mock.calls]).toEqual([401, []])
})

test('refuses two rows for one address when it starts', () => {
  // The parameter has another name than in rows, but both match the same addresses.
  const again = resource({ 'GET /chore/:id': { access: 'public', answer: () => null } })
  // Wrapped in a function so that expect can catch what the constructor throws.
  const open = () => new Router([rows, again], () => true)
  expect(open).toThrow('Two routes answer GET /chore/:id')
})

test.each([
  ['a trusted proxy', ['loopback'], ['203.0.113.1', 'https:']],
  ['anybody else', ['10.0.0.1'], ['127.0.0.1', 'http:']],
])('what %s says of sender and protocol', async (_, trustProxy, believed) => {
  const { url, close } = await start({ moreResources: [rows], trustProxy })
  onTestFinished(close)
  // Behind a trusted proxy the last address counts, which the proxy itself has added; whatever
  // stands before it may come from the client.
  const headers = { 'X-Forwarded-For': '1.1.1.1, 203.0.113.1', 'X-Forwarded-Proto': 'https' }
  const answer = await fetch(`${url.replace('localhost', '127.0.0.1')}/fundara/sender`, { headers })
  expect(((await answer.json()) as { data: string[] }).data).toEqual(believed)
})
