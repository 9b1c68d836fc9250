// @vitest-environment happy-dom
import { test } from 'vitest'

test('a page that goes on trying to reach its school doesn’t keep the run from ending', async () => {
  // Each failed call sets a timer for the next, so the chain never ends by itself.
  const call = () => fetch('http://127.0.0.1:9').catch(() => setTimeout(call, 20))
  void call()
  await (globalThis as unknown as { happyDOM: { abort(): Promise<void> } }).happyDOM.abort()
})
