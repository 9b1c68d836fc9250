/**
 * Calls whenever somebody comes back to the page from another tab, window or program. Their device may have slept
 * meanwhile, and another window may have changed what this one shows. The answer stops that. While a listener's promise
 * is pending, it is called once more at its end, however often somebody has switched to and fro.
 */
export function onPageReturn(listener: () => unknown): () => void {
  let isAway = !document.hasFocus()
  let pending: Promise<unknown> | undefined
  let isMissed = false
  const call = () => {
    isMissed = false
    const answer = listener()
    if (!(answer instanceof Promise)) return
    pending = answer.finally(() => {
      pending = undefined
      if (isMissed) call()
    })
  }
  const comeBack = () => {
    isAway = false
    if (pending) isMissed = true
    else call()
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
    isMissed = false
    for (const [target, type, handler] of handlers) target.removeEventListener(type, handler)
  }
}
