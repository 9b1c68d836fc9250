/*
 * Drives a HostClient through fake windows, which stand for its host and let a test send any
 * message back. Requests leave as JSON texts and replies find their promise by ID. The last test
 * joins a real HostServer to the client, so both ends must agree on the messages.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HostClient } from './HostClient.ts'
import { HostServer, type StoreAppView } from './HostServer.ts'

// The client announces "deviceready" by a timer, which the tests move forward themselves.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A hosted page: the messages that it sends, and a way to send it one as its host or as another window. */
function openPage() {
  const sent: { ID: number }[] = []
  const parent = { postMessage: (text: string) => sent.push(JSON.parse(text)) }
  let handle: (event: { source: unknown; data: string }) => void = () => {}
  const addEventListener = (_: string, listener: typeof handle) => {
    handle = listener
  }
  const client = new HostClient({ parent, addEventListener } as never)
  // The client compares the source with its parent by identity, so any other value here plays a
  // foreign window.
  const receive = (message: unknown, source: unknown = parent) => handle({ source, data: JSON.stringify(message) })
  client.start()
  return { client, sent, receive }
}

test('each reply of the host resolves its own request once, in whatever order they come', async () => {
  const { client, sent, receive } = openPage()
  const answers = [client.request('device', 'id'), client.request('camera', 'takePicture', [true])]
  expect(sent).toEqual([
    { ID: 1, type: 'device', call: 'id', args: [] },
    { ID: 2, type: 'camera', call: 'takePicture', args: [true] },
  ])
  // It bears a valid ID, so it is the check of the source that keeps this result from settling the
  // camera request.
  receive({ ID: 2, result: 'forged' }, 'another window')
  receive({ ID: 2, result: 'picture' })
  // The first reply has removed the entry for 2, so this one finds nobody, just like the unknown 9
  // below.
  receive({ ID: 2, result: 'again' })
  receive({ ID: 9, result: 'never asked for' })
  // Valid JSON, but a mere string: it must be sorted out before the client uses "in", which throws
  // on a string.
  receive('of another script')
  receive({ ID: 1, result: 'board-7' })
  expect(await Promise.all(answers)).toEqual(['board-7', 'picture'])
})

test('events of the host run their handlers in order, and the device is ready once', () => {
  const { client, receive } = openPage()
  const calls: string[] = []
  for (const name of ['first', 'second', 'third']) client.listen('resume', () => calls.push(name))
  client.listen('deviceready', () => calls.push('ready'))
  receive({ event: 'pause' })
  receive({ event: 'resume' })
  // One millisecond short of the delay of 1000, so "ready" must still be missing. The 5000 that
  // follow show that it doesn't repeat.
  vi.advanceTimersByTime(999)
  expect(calls).toEqual(['first', 'second', 'third'])
  vi.advanceTimersByTime(5000)
  expect(calls.slice(3)).toEqual(['ready'])
})

test('a store app carries requests and replies between the page and its view', async () => {
  const view = new EventTarget()
  const notify = (value: string) => view.dispatchEvent(Object.assign(new Event('MSWebViewScriptNotify'), { value }))
  // Object.assign below returns this same object, so the function that the client's start sets on
  // it is the one that the view calls.
  const hosted: { postClientMessage?: (text: string) => void } = {}
  const client = new HostClient(Object.assign(hosted, { Windows: {}, external: { notify } }) as never)
  const invokeScriptAsync = (_: string, text: string) => ({ start: () => hosted.postClientMessage?.(text) })
  // With a view the server listens to the view itself and needs nothing from its page.
  const server = new HostServer({ addEventListener() {} })
  server.start(Object.assign(view, { invokeScriptAsync }) as unknown as StoreAppView, ({ ID, type, call }) =>
    server.send({ ID, result: `${type}.${call}` }),
  )
  client.start()
  // Nothing in this chain waits: the reply comes back while request is still running.
  expect(await client.request('device', 'id')).toBe('device.id')
})
