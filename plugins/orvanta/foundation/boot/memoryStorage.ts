import { PRINT_FRAME } from '../constants/PRINT_FRAME.ts'

/** What a page keeps only until it is closed. */
class MemoryStorage {
  [key: string]: unknown

  get length(): number {
    return Object.keys(this).length
  }

  key(index: number): string | null {
    return Object.keys(this)[index] ?? null
  }

  getItem(key: string): string | null {
    return Object.hasOwn(this, key) ? (this[key] as string) : null
  }

  setItem(key: string, text: string): void {
    this[key] = String(text)
  }

  removeItem(key: string): void {
    delete this[key]
  }

  clear(): void {
    for (const key of Object.keys(this)) delete this[key]
  }
}

// Some schools have their browsers keep nothing. A frame that prints has the storage of the tab around it, where it would take
// the page's work for its own, and end it when it goes. The first look at a storage holds the page up, so it waits until
// somebody needs it.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  const own = Object.getOwnPropertyDescriptor(globalThis, name)
  const read = (): Storage => (own?.get ? own.get.call(globalThis) : own?.value)
  const isOthers = name === 'sessionStorage' && window.name === PRINT_FRAME
  let storage: Storage | MemoryStorage | undefined
  Object.defineProperty(globalThis, name, {
    get: () => (storage ??= isOthers || isRefused(read) ? new MemoryStorage() : read()),
    configurable: true,
  })
}

function isRefused(read: () => Storage): boolean {
  try {
    const storage = read()
    // One that is only full has something in it, which must stay in reach.
    if (storage.length > 0) return false
    storage.setItem('probe', '')
    storage.removeItem('probe')
    return false
  } catch {
    return true
  }
}
