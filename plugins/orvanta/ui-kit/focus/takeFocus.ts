import { type RefObject, useEffect, useRef } from 'react'
import { FocusPlace, focused } from './FocusPlace.ts'

/** Gives the focus to what has opened. The answer gives it back, unless somebody has moved on already. */
export function takeFocus(opened: HTMLElement, first = opened, opener = focused()): () => void {
  const place = opener && new FocusPlace(opener)
  // What holds the panel stays at its top.
  first.focus({ preventScroll: first === opened })
  return () => {
    const holder = focused()
    if (!holder || opened.contains(holder)) place?.focus() || place?.focusNeighbour()
  }
}

/**
 * For a panel beside what is worked on: who opens it by keyboard is in it at once, and back where they were once it has
 * gone. A finger or a mouse leaves the focus where it is.
 */
export function usePanelFocus<Panel extends HTMLElement>(shown?: string | boolean): RefObject<Panel | null> {
  const panel = useRef<Panel>(null)
  useEffect(() => {
    if (!shown || !panel.current || !focused()?.matches('button:focus-visible')) return undefined
    return takeFocus(panel.current)
  }, [shown])
  return panel
}
