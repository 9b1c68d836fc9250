/** What a page that isn't being shown, and so isn't painted, waits for at most. */
const LONGEST_WAIT = 250

/** Settles once the browser has painted what stands in the page now. */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, LONGEST_WAIT)
    requestAnimationFrame(() => setTimeout(resolve))
  })
}
