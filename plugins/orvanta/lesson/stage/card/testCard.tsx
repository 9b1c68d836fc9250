/*
 * Builds sample components and cards for tests and gives each test a React root of its own to draw
 * them in. Calling cardPage sets up the globals and registers the hooks, so it belongs where
 * vitest accepts hooks, before the tests run. Edits raised through the returned handlers gather in
 * one list, which the test reads afterwards.
 */
import { act, type ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import type { EditEvent } from '../../editing/EditEvent.ts'
import type { Component, ComponentBlob, ComponentStyles } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'

/**
 * Given styles replace the defaults one by one: { left: 50 } gives a box at 50, 10 that is still
 * 200 by 80.
 */
export const componentOf = (
  id: string,
  type: string,
  blob: ComponentBlob = {},
  styles: ComponentStyles = {},
): Component => ({
  id,
  type,
  blob,
  styles: { left: 10, top: 10, width: 200, height: 80, ...styles },
})

export const cardOf = (id: string, components: Component[] = [], more: Partial<Card> = {}): Card => ({
  id,
  type: 'TEACHER',
  styles: {},
  components,
  ...more,
})

/** For tests: a fresh page for each, without layout, and the edits that its cards raise. */
export function cardPage() {
  // React warns about updates wrapped in act unless this flag is set.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  // Filled in place, because the components hold this same object from their import.
  Object.assign(lang, texts)
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  HTMLCanvasElement.prototype.getContext = () => null

  // Assigned before each test, so draw works only inside one.
  let root: Root
  const events: EditEvent[] = []
  beforeEach(() => {
    root = createRoot(document.body.appendChild(document.createElement('div')))
    // Emptied and not replaced, since the test already holds this array.
    events.length = 0
  })
  afterEach(() => act(() => root.unmount()))

  const raise = (event: EditEvent) => void events.push(event)
  return {
    events,
    handlers: { onComponentEvent: raise, onCardEvent: raise },
    // The async form also lets promises and effects settle, so the test must await it.
    draw: (content: ReactNode) => act(async () => root.render(content)),
    find: <Found extends Element = HTMLElement>(selector: string) => document.querySelector<Found>(selector),
    drawnIds: () => [...document.querySelectorAll<HTMLElement>('.ov-component')].map((box) => box.dataset.componentId),
  }
}
