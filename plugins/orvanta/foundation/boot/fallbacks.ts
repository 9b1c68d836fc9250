/** What some of the browsers that are served lack. Whatever else a page loads comes after this. */

fill(Array.prototype, {
  toSorted<Item>(this: Item[], compare?: (one: Item, other: Item) => number) {
    return [...this].sort(compare)
  },
  toReversed<Item>(this: Item[]) {
    return [...this].reverse()
  },
  toSpliced<Item>(this: Item[], ...change: [number, number, ...Item[]]) {
    const copy = [...this]
    // The arguments are passed on as they came, because splice counts them: with one it removes
    // everything from that place on, while an explicit undefined as the second removes nothing.
    copy.splice(...change)
    return copy
  },
  with<Item>(this: Item[], index: number, item: Item) {
    // NaN becomes 0 here, and fractions are cut toward zero. In a list of three, -1 then finds
    // place 2, while -4 gives -1 and throws.
    const place = Math.trunc(index) || 0
    const copy = [...this]
    const found = place < 0 ? place + copy.length : place
    if (found < 0 || found >= copy.length) throw new RangeError('Invalid index')
    copy[found] = item
    return copy
  },
})

fill(URL, {
  canParse(url: string | URL, base?: string | URL) {
    try {
      return Boolean(new URL(url, base))
    } catch {
      return false
    }
  },
})

fill(AbortSignal, {
  timeout(milliseconds: number) {
    const controller = new AbortController()
    setTimeout(() => controller.abort(new DOMException('The time is up.', 'TimeoutError')), milliseconds)
    return controller.signal
  },
  any(signals: Iterable<AbortSignal>) {
    const controller = new AbortController()
    for (const signal of signals) {
      const abort = () => controller.abort(signal.reason)
      // The first signal to abort gives its reason. Aborting the controller also removes the
      // listeners from the other signals, so long-lived ones don't collect them.
      if (signal.aborted) abort()
      else signal.addEventListener('abort', abort, { signal: controller.signal })
    }
    return controller.signal
  },
})

function fill(owner: object, functions: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(functions)) {
    // A function the browser already has stays. Defined this way the new ones aren't enumerable,
    // so a for...in loop over a list doesn't meet them.
    if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true })
  }
}

export {}
