/**
 * Makes an element the topmost overlay: it takes the focus, and Escape closes it and nothing beneath it.
 * Gives back what ends that and returns the focus to the opener.
 */
export function holdFocus(element: HTMLElement, opener: Element | null, onEscape: () => void): () => void {
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.isComposing) return
    event.preventDefault()
    // The open list of a field lies higher still, and closes itself.
    if ((event.target as Element).getAttribute('aria-expanded') === 'true') return
    event.stopPropagation()
    onEscape()
  }
  element.addEventListener('keydown', handleKeyDown, true)
  element.tabIndex = -1
  element.focus()
  return () => {
    element.removeEventListener('keydown', handleKeyDown, true)
    if (opener instanceof HTMLElement) opener.focus()
  }
}
