/**
 * Runs a function once for a burst of calls: with the latest arguments when the calls have paused for the delay, or,
 * if `immediate`, at the first call of the burst.
 */
export function debounce<This, Args extends unknown[]>(
  run: (this: This, ...args: Args) => unknown,
  delay: number,
  immediate = false,
): (this: This, ...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (...args) {
    if (immediate && timer === undefined) run.apply(this, args)
    clearTimeout(timer)
    timer = setTimeout(() => {
      timer = undefined
      if (!immediate) run.apply(this, args)
    }, delay)
  }
}
