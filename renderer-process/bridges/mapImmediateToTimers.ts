/** Older modules schedule their next step with functions that browsers don't have. */
export function mapImmediateToTimers(): void {
  Object.assign(globalThis, {
    setImmediate: (step: (...args: unknown[]) => void, ...args: unknown[]) => setTimeout(step, 0, ...args),
    clearImmediate: (timer: number) => clearTimeout(timer),
  })
}
