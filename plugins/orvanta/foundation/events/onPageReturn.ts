/**
 * Calls whenever somebody comes back to the page from another tab, window or program. Their device may have slept
 * meanwhile, and another window may have changed what this one shows. The answer stops that.
 */
export function onPageReturn(listener: () => unknown): () => void {
  let isAway = false
  const comeBack = () => {
    isAway = false
    listener()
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
    for (const [target, type, handler] of handlers) target.removeEventListener(type, handler)
  }
}
