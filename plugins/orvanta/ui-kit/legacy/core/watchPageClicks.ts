/** So that the click that opened something doesn't close it again. */
const OPENING_MS = 100

/**
 * Hands over the clicks that reach the page's body, from a moment later on, until the function that this gives back is
 * called.
 */
export function watchPageClicks(onClick: (event: MouseEvent) => void): () => void {
  const timer = setTimeout(() => document.body.addEventListener('click', onClick), OPENING_MS)
  return () => {
    clearTimeout(timer)
    document.body.removeEventListener('click', onClick)
  }
}

/** The click has done its work: nothing else of the page acts on it. */
export function cancelClick(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}
