import { onceAtATime } from './onceAtATime.ts'

/**
 * Calls whenever somebody comes back to the page from another tab, window or program. Their device may have slept
 * meanwhile, and another window may have changed what this one shows. The answer stops that. While a listener's promise
 * is pending, it is called once more at its end, however often somebody has switched to and fro.
 */
export function onPageReturn(listener: () => unknown): () => void {
  let isAway = !document.hasFocus()
  let isStopped = false
  const call = onceAtATime(async () => isStopped || listener())
  const comeBack = () => {
    isAway = false
    void call()
  }
  const handlers: [EventTarget, string, () => void][] = [
    [document, 'visibilitychange', () => document.hidden || comeBack()],
    // A frame of the page that takes the focus isn't elsewhere.
    [window, 'blur', () => (isAway = !document.hasFocus())],
    // Windows that stand side by side are both visible.
    [window, 'focus', () => isAway && comeBack()],
  ]
  for (const [target, type, handler] of handlers) target.addEventListener(type, handler)
  return () => {
    isStopped = true
    for (const [target, type, handler] of handlers) target.removeEventListener(type, handler)
  }
}
