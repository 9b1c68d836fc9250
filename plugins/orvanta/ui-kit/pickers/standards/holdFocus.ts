import type { FocusPlace } from '../../focus/FocusPlace.ts'
import { takeFocus } from '../../focus/takeFocus.ts'

/**
 * Makes an element the topmost overlay: it takes the focus, and Escape closes it and nothing beneath it.
 * Gives back what ends that and returns the focus to the opener.
 */
export function holdFocus(element: HTMLElement, onEscape: () => void, opener?: FocusPlace): () => void {
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    // The open list of a field lies higher still, and closes itself.
    if ((event.target as Element).getAttribute('aria-expanded') === 'true') return
    event.stopPropagation()
    onEscape()
  }
  element.addEventListener('keydown', handleKeyDown, true)
  element.tabIndex = -1
  const giveBack = takeFocus(element, element, opener)
  return () => {
    element.removeEventListener('keydown', handleKeyDown, true)
    giveBack()
  }
}
