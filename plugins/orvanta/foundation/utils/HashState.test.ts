// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * The hash is set before the import, and the modules are reset, because the start hash is kept
 * from when its module is loaded. Without the reset, a later test would still see the hash of an
 * earlier one.
 */
async function openPage(hash: string) {
  vi.resetModules()
  location.hash = hash
  return (await import('./HashState.ts')).HashState
}

beforeEach(() => {
  location.hash = ''
})

test('prefers what the page was opened with to what a route made of it', async () => {
  const state = await openPage('#!/drive/tree=first')
  location.hash = '#!/drive/tree=second/open=true'
  expect(state.get('tree')).toBe('first')
  expect(state.get('tree', true)).toBe('second')
  expect(state.get('open')).toBe(true)
  expect(state.get('none')).toBeUndefined()
})

// The address may escape the quotes of the JSON, so `get` has to decode the text before it parses
// it.
test('reads a record back from the escaped address', async () => {
  const state = await openPage('#!/class')
  await state.set('section', { main: 1, sub: 2 })
  expect(state.get('section')).toEqual({ main: 1, sub: 2 })
})

// An empty value removes the segment, and empty segments between slashes go too. An empty hash
// gives 'tree=a' without a sign in front, since only `set` adds the '#'.
test.each([
  ['#!/drive/tree=a', 'tree', 'b', '#!/drive/tree=b'],
  ['#!/drive//tree=a', 'tree', '', '#!/drive'],
  ['#!/drive', 'list', [1, 2], '#!/drive/list=[1,2]'],
  ['', 'tree', 'a', 'tree=a'],
])('%s with %s set to %j', async (hash, key, value, expected) => {
  const state = await openPage('')
  expect(state.formatState(key, value, hash)).toBe(expected)
})

test('writes into the address without a new history entry, and only on the expected route', async () => {
  const state = await openPage('')
  await state.set('tree', 'a')
  expect(location.hash).toBe('#/tree=a')
  location.hash = '#!/class'
  const entries = history.length
  // The route in the address is 'class', so a late write meant for 'drive' must change nothing.
  await state.set('tree', 'b', 'drive')
  expect(location.hash).toBe('#!/class')
  await state.set('tree', 'b', 'class')
  expect(location.hash).toBe('#!/class/tree=b')
  expect(history.length).toBe(entries)
})
