// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { isConnectionFailure } from '#presenter/session/sessionFailures.ts'
import { PageFetchClient } from './FetchClient.ts'
import { PageUser } from './PageUser.ts'
import { openTestPage, outsideShell } from './testPage.ts'

// The client puts a slash between its base and the path, so a path that brings its own makes
// `/fundara//uuid/generate?size=2`. Both forms have to reach the back-end, as callers write
// either.
test('a signed-in user is known, by a path with one slash or two', async () => {
  const { client, signIn } = await openTestPage()
  await signIn()
  await expect(client.post('login/user')).resolves.toMatchObject({ data: { userLoginId: 'teacher' } })
  await expect(client.get('/uuid/generate?size=2')).resolves.toMatchObject({ data: { length: 2 } })
  await expect(client.post('login/keepSessionAlive')).resolves.toMatchObject({ data: true })
})

// Three conditions decide whether a refusal leads home: the page needs a sign-in, it has no user,
// and the request names no `care`. Each step here changes one of them, so the order of the
// requests matters.
test('a refusal leads home where nobody has signed in on a page that needs it, but never a guest', async () => {
  const { client, go } = await openTestPage()
  await expect(client.get('profile/1')).rejects.toBe('NOT_LOGGED_IN')
  PageUser.isNeeded = true
  // A request with a `care` only rejects. Without that exception, asking who is signed in would
  // itself leave the page.
  await expect(client.post('login/user', {}, { care: 'signing-in' })).rejects.toBe('NOT_LOGGED_IN')
  expect(go).not.toHaveBeenCalled()
  await expect(client.get('profile/1')).rejects.toBe('NOT_LOGGED_IN')
  // Leaving doesn't replace the rejection: `factory` calls `redirect` and then still throws the
  // key, so the caller hears of the refusal as well.
  expect(go.mock.calls).toEqual([[`${location.origin}/`]])
})

test('a page that shows the start already stays', async () => {
  // The hash alone keeps the page here, for `redirect` returns early on `#!/`. It does the same on
  // `#`, `#/` and no hash at all, which also show the start.
  const { client, go } = await openTestPage('#!/')
  PageUser.isNeeded = true
  await expect(client.post('login/user')).rejects.toBe('NOT_LOGGED_IN')
  expect(go).not.toHaveBeenCalled()
})

test('a refusal rejects with its first key and stays', async () => {
  const { client, go } = await openTestPage()
  // The status lies between 300 and 499, so the answer is parsed and the first of its
  // `errorMsgKeys` is thrown as a bare string, not as an `Error`.
  await expect(client.post('login/submit', { userId: 'teacher', password: 'no' })).rejects.toBe(
    'error.login.bad.credentials',
  )
  expect(go).not.toHaveBeenCalled()
})

test('a fault of the server is a time-out, and the page stays', async () => {
  const { server, client, go, signIn } = await openTestPage()
  await signIn()
  // Without its table the server can't look up the session and answers with a status of 500. The
  // client throws before it parses the body or considers going home, so such an answer needn't be
  // JSON.
  server.db.run('DROP TABLE session')
  await expect(client.post('login/user')).rejects.toBe('GATEWAY_TIMEOUT')
  expect(go).not.toHaveBeenCalled()
})

test('a refused upload is not taken for done', async () => {
  const { client } = await openTestPage()
  const form = new FormData()
  form.append('file', new Blob(['a']), 'a.txt')
  // Either a code in capitals or a key that begins with `error.` will do. An `Error` object would
  // fail, since `toMatch` takes only strings.
  await expect(client.upload('resource/upload', form)).rejects.toMatch(/^[A-Z]|^error\./)
})

// The last column is the time in milliseconds by which the client must have given up. It may do so
// in the last two seconds before it: from 28 to 30 seconds for the empty body, from 129 to 131 for
// the million characters.
test.each([
  ['a request', {}, 30_000],
  ['a large drawing, which takes its time on a slow line,', { jsonAnswer: 'x'.repeat(1_000_000) }, 131_000],
])('%s that a bad network has swallowed is given up where its caller sends it again', async (_, body, patience) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Never answers, and rejects only when its signal is aborted, with the signal's reason, as the
  // real `fetch` does. The client's own patience is thus all that can end the request.
  const swallow: typeof fetch = (_, { signal } = {}) =>
    new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  vi.spyOn(globalThis, 'fetch').mockImplementation(swallow)
  const settled = vi.fn()
  // Not awaited, because the clock stands still until the test moves it: waiting here would never
  // end.
  void new PageFetchClient(outsideShell)
    .post('x', body, { care: 'repeated' })
    .catch((reason) => settled(isConnectionFailure(reason)))
  await vi.advanceTimersByTimeAsync(patience - 2000)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(settled).toHaveBeenCalledExactlyOnceWith(true)
})

// Pieces come 20 seconds apart, and the last column counts the expected answers. The whole answer
// closes just after 60 seconds. The broken one falls silent at 40 and is given up between 69 and
// 71, about 30 seconds after its last piece, so patience counts from the latest piece and not from
// the start.
test.each([
  ['is read to its end, however long that takes', ['{"data":', '"a question ', 'with photos"}'], 1],
  ['is given up once nothing more comes', ['{"data":', '"a question '], 0],
])('an answer that comes in pieces over a slow line %s', async (_, pieces, answers) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_, { signal } = {}) => {
    const start = (line: ReadableStreamDefaultController) => {
      // An aborted `fetch` breaks off the body that is being read too. Without this the reader of
      // the broken answer would wait for ever.
      signal?.addEventListener('abort', () => line.error(signal.reason))
      for (const [index, piece] of pieces.entries()) {
        setTimeout(() => line.enqueue(new TextEncoder().encode(piece)), 20_000 * (index + 1))
      }
      // Only the whole answer is closed, one millisecond after its last piece. The other stays
      // open, as a line does that has gone dead.
      if (answers) setTimeout(() => line.close(), 20_000 * pieces.length + 1)
    }
    return new Response(new ReadableStream({ start }))
  })
  const [answered, failed] = [vi.fn(), vi.fn()]
  void new PageFetchClient(outsideShell).post('x', {}, { care: 'repeated' }).then(answered, failed)
  await vi.advanceTimersByTimeAsync(69_000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(answered.mock.calls).toEqual(answers ? [[{ data: 'a question with photos' }]] : [])
  expect(failed).toHaveBeenCalledTimes(1 - answers)
})

test('a photo that a bad network has swallowed goes out again', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // The first sending neither settles nor heeds an abort, so the client has to move on by itself.
  // Later ones each get a new `Response`, as a body can be read only once.
  const send = vi.spyOn(globalThis, 'fetch').mockReturnValueOnce(new Promise(() => {}))
  send.mockImplementation(async () => new Response('{"url":"/photo"}'))
  const form = new FormData()
  form.append('file', new Blob(['x'.repeat(20_000)]))
  const answer = new PageFetchClient(outsideShell).upload('api/poll/v1/uploadResponseFile/any', form)
  // The second sending and its answer must both fit into these eight seconds, as nothing moves the
  // clock afterwards.
  await vi.advanceTimersByTimeAsync(8000)
  expect(await answer).toEqual({ url: '/photo' })
})

// The reason is the first key, else `error`, else `Unknown Error`. An empty body never gets that
// far: `JSON.parse` throws on it, and its `SyntaxError` is the reason.
test.each([
  ['no keys but an error', '{"error":"too large"}', 'too large'],
  ['an empty list of keys', '{"errorMsgKeys":[]}', 'Unknown Error'],
  ['nothing', '', expect.any(Error)],
])('a refusal with %s', async (_, body, reason) => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(body, { status: 400 }))
  await expect(new PageFetchClient(outsideShell).get('x')).rejects.toEqual(reason)
})

test('in the shell, requests go to the tenant', async () => {
  const send = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  const client = new PageFetchClient({ getDesktopTenant: () => 'https://school.example', isDesktopApp: () => true })
  await client.get('profile/1')
  await client.get('api/poll', { withoutGateway: true })
  // A list goes out as it is even with `appendDefaultProtocol`, since names can't be added to it.
  // An object, as in the next request, gets them after its own fields, and the compared text
  // depends on that order.
  await client.post('list', [1], { appendDefaultProtocol: true })
  await client.post('login/userDeviceToken', { deviceId: 'd' }, { appendDefaultProtocol: true })
  expect(send.mock.calls.map(([url, options]) => [url, options?.body])).toEqual([
    ['https://school.example/fundara/profile/1', undefined],
    ['https://school.example/api/poll', undefined],
    ['https://school.example/fundara/list', '[1]'],
    [
      'https://school.example/fundara/login/userDeviceToken',
      '{"deviceId":"d","sourceSystem":"Orvanta","sourceVersion":"3.0.0"}',
    ],
  ])
})

// An address that already begins with the gateway gets only the host before it, others get host
// and gateway. `url(/a.png)` is unwrapped to `/a.png`, completed and wrapped again; a `data:`
// address is whole already.
test.each([
  ['/fundara/a.png', 'https://school.example/fundara/a.png'],
  ['/a.png', 'https://school.example/fundara/a.png'],
  ['url(/a.png)', 'url(https://school.example/fundara/a.png)'],
  ['data:image/svg+xml,%3Csvg/%3E', 'data:image/svg+xml,%3Csvg/%3E'],
])('%s is found at %s', (address, whole) => {
  const client = new PageFetchClient({ getDesktopTenant: () => 'https://school.example', isDesktopApp: () => true })
  expect(client.reconstitueUrl(address)).toBe(whole)
})
