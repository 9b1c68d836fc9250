/*
 * Compares the fallbacks with the built-in functions of the runtime that runs the tests. The
 * built-ins are kept first, then deleted, and only then are the fallbacks loaded in their place;
 * each case runs on both and must end alike.
 */
import { beforeAll, expect, test } from 'vitest'

const FILLED = [
  [Array.prototype, ['toSorted', 'toReversed', 'toSpliced', 'with']],
  [URL, ['canParse']],
  [AbortSignal, ['any', 'timeout']],
] as const

/**
 * Taken while the module loads, before `beforeAll` deletes them. The signal functions are left
 * out, as their test states its results itself.
 */
const native = { ...pick(Array.prototype), ...pick(URL) }

beforeAll(async () => {
  for (const [owner, names] of FILLED) for (const name of names) Reflect.deleteProperty(owner, name)
  // A static import would run before the deletion.
  await import('./fallbacks.ts')
})

function pick(owner: object) {
  return Object.fromEntries(
    FILLED.filter(([filled]) => filled === owner).flatMap(([, names]) =>
      names.map((name) => [name, Reflect.get(owner, name)]),
    ),
  )
}

/** What a call gives or throws, and what it leaves of its list. */
function outcome(call: unknown, owner: unknown, given: unknown[]) {
  // Each call gets a copy, so a function that changes its list shows up in the outcome and can't
  // spoil the other run.
  const list = Array.isArray(owner) ? [...owner] : owner
  try {
    return [Reflect.apply(call as () => unknown, list, given), list]
  } catch (error) {
    // Only the error's name is compared, since messages differ between engines. `with(3, 7)` on
    // three items, for example, gives a RangeError.
    return [(error as Error).name, list]
  }
}

test.each([
  ['toSorted', [10, 9, 1], []],
  ['toSorted', [10, 9, 1], [(one: number, other: number) => one - other]],
  ['toReversed', [1, 2, 3], []],
  ['toSpliced', [1, 2, 3], []],
  ['toSpliced', [1, 2, 3], [1]],
  ['toSpliced', [1, 2, 3], [-1, 1, 7, 8]],
  ['with', [1, 2, 3], [-1, 7]],
  ['with', [1, 2, 3], [3, 7]],
  ['canParse', URL, ['https://school.test/a b']],
  ['canParse', URL, ['/drive']],
  ['canParse', URL, ['/drive', 'https://school.test']],
])('%s of %j does with %j what newer browsers do', (name, owner, given) => {
  expect(outcome(Reflect.get(owner, name), owner, given)).toEqual(outcome(native[name], owner, given))
})

test('a signal ends with the first of several, with its reason', async () => {
  const [first, second] = [new AbortController(), new AbortController()]
  const signal = AbortSignal.any([first.signal, second.signal])
  second.abort('left')
  first.abort('late')
  // `first` is aborted by now, so a signal made from it has its reason from the start.
  expect([signal.reason, AbortSignal.any([first.signal]).reason]).toEqual(['left', 'late'])

  const late = AbortSignal.any([AbortSignal.timeout(1)])
  await new Promise((resolve) => late.addEventListener('abort', resolve))
  expect(late.reason.name).toBe('TimeoutError')
})
