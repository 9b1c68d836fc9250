// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import core from '#strings/en-US/core.json'
import { lang } from '../locale/lang.ts'
import { build } from '../records/Schema.ts'
import { PageUser } from './PageUser.ts'
import { RestClient } from './RestClient.ts'
import { openTestPage } from './testPage.ts'

/**
 * On the wire the name is called `title`, so `{ id: 1, title: 'A' }` is read as `{ id: '1', name:
 * 'A' }`.
 */
const Titled = build({ id: String, name: { type: String, map: 'title' } })

/**
 * Text is sent as it stands, anything else as JSON. Each call gets a new `Response`, because a
 * body can be read only once and some tests send several requests.
 */
function answerWith(body: unknown, status = 200) {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  return vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(text, { status }))
}

// `lang` is shared by all tests, and some replace or remove its texts.
beforeEach(() => {
  Object.assign(lang, { core })
  document.body.replaceChildren()
})

describe("on a school's server", () => {
  test('a signed-in user is known, and can be read as a record', async () => {
    const { signIn } = await openTestPage()
    await signIn()
    await expect(RestClient.handle({ url: '/login/user' })).resolves.toMatchObject({ userLoginId: 'teacher' })
    // With `true` as the second argument the whole answer comes back, hence the `data` around the
    // list; the call before gets the data alone.
    await expect(RestClient.get({ url: '/uuid/generate', data: { size: 3 } }, true)).resolves.toMatchObject({
      data: { length: 3 },
    })
  })

  // The address of `/login/user` is exempt in `sendWatched`, whereas the other client relies on
  // `care`. The last request both leads home and rejects.
  test('signed out, a refusal leads home from pages that need a sign-in, except for the question who is signed in', async () => {
    const { go } = await openTestPage()
    await expect(RestClient.get({ url: '/profile/' })).rejects.toMatchObject({ status: 401 })
    PageUser.isNeeded = true
    await expect(RestClient.handle({ url: '/login/user' })).rejects.toMatchObject({ status: 401 })
    expect(go).not.toHaveBeenCalled()
    await expect(RestClient.get({ url: '/profile/' })).rejects.toMatchObject({
      responseJSON: { errorMsgKeys: ['NOT_LOGGED_IN'] },
    })
    expect(go.mock.calls).toEqual([['/']])
  })

  test('a fault of the server is left to the caller', async () => {
    const { server, signIn, go } = await openTestPage()
    await signIn()
    server.db.run('DROP TABLE session')
    // The failed request arrives with its status, unlike in `PageFetchClient`, which makes
    // `GATEWAY_TIMEOUT` of it.
    await expect(RestClient.handle({ url: '/login/user' })).rejects.toMatchObject({ status: 500 })
    expect(go).not.toHaveBeenCalled()
  })

  test('an address can be tried', async () => {
    await openTestPage()
    // The address comes back as it was passed in, not as it was completed for sending. Any failure
    // rejects with nothing, even a 404, which otherwise brings a text.
    await expect(RestClient.urlExist('/request/ping')).resolves.toBe('/request/ping')
    await expect(RestClient.urlExist('/nowhere')).rejects.toBeUndefined()
  })
})

test('message keys of a refusal become texts, with their values', async () => {
  // Copies the texts on each level, so that the imported ones stay as they are for the other
  // tests.
  Object.assign(lang, { core: { ...core, errors: { ...core.errors, differ: '{0} and {1} differ' } } })
  const fieldLevelErrorMsgKeys = { password: ['core.errors.differ', 'unknown.key'] }
  answerWith({ errorMsgKeys: ['core.errors.differ', 'PLAIN'], fieldLevelErrorMsgKeys }, 400)
  const msgParams = { 'core.errors.differ': ['A', 'B'] }
  // A key without a text stays as it is. Several messages of one field become one text, joined by
  // `<br/>`. They are replaced within the failed request's `responseJSON` before it is thrown on.
  await expect(RestClient.handle({ url: '/x', msgParams })).rejects.toMatchObject({
    status: 400,
    responseJSON: {
      errorMsgKeys: ['A and B differ', 'PLAIN'],
      fieldLevelErrorMsgKeys: { password: 'A and B differ<br/>unknown.key' },
    },
  })
})

// A 404 rejects with a plain string in place of the failed request, so callers find no `status` on
// it. The English words stand in until the texts are there.
test.each([
  ['the texts are loaded', { core }, core.errors.serverError],
  ['no texts are loaded', { core: undefined }, 'Server Error'],
])('what is not found fails with a text when %s', async (_, texts, reason) => {
  Object.assign(lang, texts)
  answerWith('<h1>Not found</h1>', 404)
  await expect(RestClient.vow({ url: '/x' })).rejects.toBe(reason)
})

// Text that isn't JSON fails even with a status of 200. With `dataType: 'text'` it is let through,
// but `handle` hands it over only when `raw` is set and gives `undefined` otherwise.
test('words in place of a record are no success, unless they were asked for', async () => {
  answerWith('Out of order')
  await expect(RestClient.post({ url: '/lesson/save' })).rejects.toMatchObject({ status: 200 })
  await expect(RestClient.handle({ url: '/x', dataType: 'text' }, true)).resolves.toBe('Out of order')
})

// A schema in a list replaces each record in place, whether the data is the list or holds it as
// `items`. A bare schema adds its record as `items` and leaves the data beside it, so `title` is
// still there. Missing data yields an empty record.
test.each([
  ['a list', [Titled], { data: [{ title: 'A' }] }, [{ name: 'A' }]],
  ['a page of a list', [Titled], { data: { items: [{ title: 'A' }] } }, { items: [{ name: 'A' }] }],
  ['one record, beside the data', Titled, { data: { title: 'A' } }, { title: 'A', items: { name: 'A' } }],
  ['no data', Titled, {}, { items: {} }],
  ['an empty answer', Titled, '', { items: {} }],
] as const)('reads %s through its schema', async (_, schema, answer, data) => {
  answerWith(answer)
  await expect(RestClient.handle({ url: '/x', schema })).resolves.toEqual(data)
})

// The request keeps only what the schema knows: `other` is dropped, 7 becomes `'7'`, and `title`
// goes out as `name`. `params` are added afterwards, so `page` stays though the schema lacks it.
test('a schema prepares the request and reads the answer', async () => {
  const sent = answerWith({ data: [{ id: 1, title: 'A' }] })
  const data = { id: 7, title: 'Maths', other: 1 }
  await expect(RestClient.schema({ url: '/x', schema: Titled, data, params: { page: 2 } })).resolves.toEqual([
    { id: '1', name: 'A' },
  ])
  // With GET the prepared record becomes the query, and an empty one leaves no question mark
  // behind.
  await RestClient.schema({ url: '/x', schema: Titled, type: 'GET', data: { id: 7 } })
  await RestClient.schema({ url: '/x', schema: Titled, type: 'GET' })
  expect(sent.mock.calls.map(([url, request]) => [request?.method, url, request?.body])).toEqual([
    ['POST', '/fundara/x', '{"id":"7","name":"Maths","page":2}'],
    ['GET', '/fundara/x?id=7', undefined],
    ['GET', '/fundara/x', undefined],
  ])
})

test('an outside service gets neither our headers nor our cookies', async () => {
  const sent = answerWith({})
  await RestClient.handle({ url: 'https://other.example', externalService: true })
  // `contentType: false` leaves the header out, so that `fetch` can write it for the form, with
  // the boundary between its parts.
  await RestClient.handle({ url: '/upload', contentType: false, data: new FormData() })
  await RestClient.handle({ url: '/x' })
  const key = { 'Idempotency-Key': expect.any(String) }
  expect(sent.mock.calls.map(([, request]) => [request?.credentials, request?.headers])).toEqual([
    ['omit', {}],
    ['include', key],
    ['include', { 'Content-Type': 'application/json; charset=utf-8', ...key }],
  ])
})
