/*
 * Runs the native host queries against stubbed globals, one kind of host per test. The stubs are
 * set after the import, so these tests also depend on the hosts being looked up at the time of a
 * call. The generic host answers nothing by itself: a test picks a noted request by its index and
 * settles it through that request's callbacks.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { AppQuery, androidAppQuery, iosAppQuery } from './AppQuery.ts'

interface Request {
  request: string
  persistent: boolean
  onSuccess(answer: string): void
  onFailure(code: number, error: string): void
}

// A stub that outlived its test would be found as a host by the next one.
afterEach(() => vi.unstubAllGlobals())

/** A host with the generic query function, which notes its requests and numbers them. */
function startGenericHost() {
  const requests: Request[] = []
  const appQueryCancel = vi.fn()
  // push returns the new length, so the first request gets the id 1 and the second the id 2.
  vi.stubGlobal('appQuery', (request: Request) => requests.push(request))
  vi.stubGlobal('appQueryCancel', appQueryCancel)
  return { requests, appQueryCancel }
}

// Binding without a host must not throw either, although no listener is stored.
test('without a host every request is refused and listeners hear nothing', async () => {
  AppQuery.bind('resume', () => {})
  AppQuery.unbind('resume', () => {})
  expect([AppQuery.exists(), AppQuery.enabled(), androidAppQuery.exists(), iosAppQuery.exists()]).not.toContain(true)
  await expect(AppQuery('share')).rejects.toEqual({ code: 404, error: 'appQuery not found' })
  await expect(androidAppQuery('share')).rejects.toEqual({ code: 404, error: 'androidAppQuery not found' })
  await expect(iosAppQuery('share')).rejects.toEqual({ code: 404, error: 'iosAppQuery not found' })
})

test.each([
  ['Android', 'androidAppQuery', (call: object) => ({ androidAppQuery: { TriggerEvent: call } }), '{}'],
  ['iOS', 'iosAppQuery', (call: object) => ({ iosAppQuery: { triggerMethodWithJSON: call } }), '{}'],
])('%s gets requests as texts and finds the handlers in its table', async (_, name, createHost, json) => {
  const call = vi.fn()
  for (const [key, value] of Object.entries(createHost(call))) vi.stubGlobal(key, value)
  // With both hosts present the request must reach the platform's own one, which is asked first.
  startGenericHost()
  await expect(AppQuery('share')).resolves.toEqual({})
  expect(call).toHaveBeenCalledWith('share', json)

  const [first, second] = [vi.fn(), vi.fn()]
  // The table is fetched before the first bind, so the checks below hold only if bind and unbind
  // change this same object.
  const table = (globalThis as unknown as Record<string, object>)[`${name}Bind`]
  AppQuery.bind('resume', first)
  AppQuery.bind('resume', second)
  expect(table).toEqual({ resume: second })
  // The table keeps one handler for an event and unbinding goes by the event's name: passing the
  // first handler removes the second.
  AppQuery.unbind('resume', first)
  expect(table).toEqual({})
})

test('newer iOS hosts get the record itself', async () => {
  const postMessage = vi.fn()
  vi.stubGlobal('webkit', { messageHandlers: { iosAppQuery: { postMessage } } })
  await AppQuery('share', { id: 7 })
  expect(postMessage).toHaveBeenCalledWith({ method: 'share', json: { id: 7 } })
  // exists() asks about the generic function alone, so it stays false although the iOS host has
  // just been reached.
  expect(AppQuery.exists()).toBe(false)
})

test('a generic host answers with JSON or not at all', async () => {
  const { requests } = startGenericHost()
  const answers = [AppQuery('read', { id: 7 }), AppQuery('read'), AppQuery('read')]
  expect(requests[0]).toMatchObject({ persistent: false, request: '{"method":"read","json":{"id":7}}' })
  requests[0]!.onSuccess('{"title":"Fractions"}')
  // An answer that can't be parsed still counts as success and becomes an empty record.
  requests[1]!.onSuccess('no JSON')
  requests[2]!.onFailure(7, 'busy')
  expect(await Promise.allSettled(answers)).toEqual([
    { status: 'fulfilled', value: { title: 'Fractions' } },
    { status: 'fulfilled', value: {} },
    { status: 'rejected', reason: { code: 7, error: 'busy' } },
  ])
})

test('a handler of two events of a generic host leaves one of them', () => {
  const { requests, appQueryCancel } = startGenericHost()
  const handler = vi.fn()
  AppQuery.bind('pause', handler)
  AppQuery.bind('resume', handler)
  expect(requests.map(({ request }) => request)).toEqual(['{"listen":"pause"}', '{"listen":"resume"}'])
  requests[1]!.onSuccess('{"after":3}')
  expect(handler).toHaveBeenCalledExactlyOnceWith({ after: 3 })
  AppQuery.unbind('resume', handler)
  // The handler got the id 1 for "pause" and 2 for "resume". Cancelling 2 leaves the listener for
  // "pause" in place.
  expect(appQueryCancel).toHaveBeenCalledExactlyOnceWith(2)
})
