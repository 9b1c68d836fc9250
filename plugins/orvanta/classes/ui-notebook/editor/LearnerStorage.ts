type Texts = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>

function storeOn(texts: () => Texts, keys: () => string[]) {
  return {
    keys,
    get: <Value>(key: string): Value | undefined => JSON.parse(texts().getItem(key) ?? 'null') ?? undefined,
    set: (key: string, value: unknown) => texts().setItem(key, JSON.stringify(value)),
    remove: (key: string) => texts().removeItem(key),
  }
}

const memory = new Map<string, string>()

/** It ends with the tab, since learners share devices. */
const live = storeOn(
  () => sessionStorage,
  () => Object.keys(sessionStorage),
)
const mock = storeOn(
  () => ({
    getItem: (key) => memory.get(key) ?? null,
    setItem: (key, text) => memory.set(key, text),
    removeItem: (key) => memory.delete(key),
  }),
  () => [...memory.keys()],
)

let current = live

/** What a learner's page keeps on the device, or after `useMock` in memory. */
export const LearnerStorage = {
  getStorage: () => current,
  useMock(): void {
    current = mock
  },
  useLive(): void {
    current = live
  },
}
