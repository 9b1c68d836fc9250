/*
 * Sends texts through a real PageLink into the real page script, which runs in a node:vm context,
 * and compares what the page hears. The session between them is a stub that refuses overlong calls
 * as the browser would, so the texts arrive only if the link cuts them up and the page joins them
 * again.
 */
import { createContext, runInContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import type { HostPort } from '../../wire.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import { PageLink } from './PageLink.ts'

/** Bytes. The browser's own bound is higher, and so long texts would take the test's time. */
const LONGEST_CALL = 16_000_000

test('a page gets also what is longer than any text that the browser takes', async () => {
  const { link, heard } = await openPage()
  // Each emoji is two letters and four UTF-8 bytes: 10,000,000 letters and 20,000,000 bytes, more
  // than one call may carry. The names differ by one letter in length, so in one message a cut
  // after 4,000,000 letters would split an emoji.
  const words = '😀'.repeat(5_000_000)
  // One of them has its letters at odd places.
  for (const name of ['even', 'odd']) link.send({ type: 'message', name, args: [words] })
  link.send({ type: 'message', name: 'last', args: [] })
  await vi.waitFor(() => expect(heard.at(-1)?.includes('last')).toBe(true))
  const messages = heard.map((text) => JSON.parse(text)).filter(({ type }) => type === 'message')
  // `last` has no arguments, hence false; its place at the end shows that the order holds.
  expect(messages.map(({ name, args }) => [name, args[0] === words])).toEqual([
    ['even', true],
    ['odd', true],
    ['last', false],
  ])
})

/** A page with its real script, behind a browser that does only what the link needs. */
async function openPage() {
  const [address, contextId] = ['file:///app/page.html', 1]
  let [binding, script] = ['', '']
  const listeners = new Map<string, (params: object) => void>()
  const page = createContext({ setTimeout, location: new URL(address) })
  runInContext('var window = {}; window.top = window', page)
  const call = (params: { functionDeclaration: string; arguments: { value: unknown }[] }) => {
    // PageLink swallows a failed call, so a refusal shows only in what the page hears.
    if (Buffer.byteLength(JSON.stringify(params)) > LONGEST_CALL) throw new Error('too long for the browser')
    const [{ value } = { value: undefined }] = params.arguments
    runInContext(`(${params.functionDeclaration})`, page).call(runInContext(`${binding}Back`, page), value)
  }
  const session = {
    on: (name: string, listener: (params: object) => void) => void listeners.set(name, listener),
    tell: (method: string, { name = '' } = {}) => {
      if (method === 'Runtime.addBinding') binding = name
    },
    insist: async (_: string, { source }: { source: string }) => {
      script = source
      return { identifier: '1' }
    },
    // One reply serves both questions of connect: it reads the address from `value` and the
    // receiver from `objectId`.
    send: async (method: string, params: never) =>
      method === 'Runtime.callFunctionOn' ? call(params) : { result: { value: address, objectId: 'receiver' } },
  }
  const link = new PageLink(
    session as unknown as DevToolsSession,
    { mainFrameId: 'main', allowed: ['file:///app/'], bridge: undefined, port: () => ({ values: {} }) as HostPort },
    () => {},
  )
  await link.refreshScript()
  listeners.get('Runtime.executionContextCreated')?.({
    context: { id: contextId, auxData: { isDefault: true, frameId: 'main' } },
  })
  // Must stand before the script runs: the link connects only when the page first calls this, and
  // looks up the context announced above.
  page[binding] = (payload: string) =>
    listeners.get('Runtime.bindingCalled')?.({ name: binding, payload, executionContextId: contextId })
  runInContext(script, page)
  const heard: string[] = []
  runInContext('desktopHostPort', page).listen((text: string) => heard.push(text))
  return { link, heard }
}
