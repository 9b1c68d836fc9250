/** Runs a function once for a burst of calls: with the latest arguments, when the calls have paused for the delay. */
export function debounce<This, Args extends unknown[]>(
  run: (this: This, ...args: Args) => unknown,
  delay: number,
): (this: This, ...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (...args) {
    clearTimeout(timer)
    timer = setTimeout(() => run.apply(this, args), delay)
  }
}
