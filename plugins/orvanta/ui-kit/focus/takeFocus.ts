import { type RefObject, useEffect, useRef } from 'react'
import { focused } from './FocusPlace.ts'
import { currentPlace } from './keepFocus.ts'

const OPENERS = ':is(button, a, [role="button"], [role="menuitem"]):focus-visible'

/** Gives the focus to what has opened. The answer gives it back, unless somebody has moved on already. */
export function takeFocus(opened: HTMLElement, first = opened, opener = currentPlace()): () => void {
  // What holds the panel stays at its top.
  first.focus({ preventScroll: first === opened })
  // A field that is off or hidden doesn't take it.
  if (!opened.contains(document.activeElement)) opened.focus({ preventScroll: true })
  return () => {
    const holder = focused()
    if (!holder || opened.contains(holder)) opener?.focus() || opener?.focusNeighbour()
  }
}

/**
 * For a panel beside what is worked on: who opens it by keyboard is in it at once, and back where they were once it has
 * gone. A finger or a mouse leaves the focus where it is, until a key closes the panel: it gets Escape from there too.
 */
export function usePanelFocus<Panel extends HTMLElement>(shown?: string | boolean): RefObject<Panel | null> {
  const panel = useRef<Panel>(null)
  useEffect(() => {
    const opener = currentPlace()
    if (!shown || !panel.current || !opener) return undefined
    const isPointedAt = opener.element === focused() && !opener.element.matches(OPENERS)
    if (!isPointedAt) return takeFocus(panel.current, panel.current, opener)
    const opened = panel.current
    const passEscape = (event: Event) => {
      if (!(event instanceof KeyboardEvent) || event.key !== 'Escape') return
      opened.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
    }
    const { element } = opener
    if (!opened.contains(element)) element.addEventListener('keydown', passEscape)
    return () => {
      element.removeEventListener('keydown', passEscape)
      if (!focused() && currentPlace()) opener.focus()
    }
  }, [shown])
  return panel
}
