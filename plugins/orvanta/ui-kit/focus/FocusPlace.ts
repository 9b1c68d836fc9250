/** A card's handles are drawings. */
export type Focusable = HTMLElement | SVGElement

const OPEN_FIELD = 'input:enabled, textarea:enabled, [contenteditable="true"]'

/** Where the focus is, so that it can come back there even when the element has gone. */
export class FocusPlace {
  readonly element: Focusable
  /** From the element outwards: each parent, and which of its children leads to the element. */
  private readonly path: { parent: Element; index: number }[] = []

  /** The page, or a menu or dialog above it. */
  private readonly layer: Element
  /** For a place above the page: where the focus was before it came there. */
  private readonly below?: FocusPlace

  constructor(element: Focusable, before?: FocusPlace) {
    this.element = element
    this.layer = element
    for (let child: Element = element; child.parentElement; child = child.parentElement) {
      const { parentElement: parent } = child
      this.path.push({ parent, index: [...parent.children].indexOf(child) })
      if (parent === document.body) this.layer = child
    }
    if (this.layer.id !== 'root') this.below = before?.layer === this.layer ? before.below : before
  }

  /** A field that could go on being written in has been left on purpose. */
  get isOpenField(): boolean {
    const { element } = this
    return element.matches(OPEN_FIELD) && element.isConnected
  }

  /** Focuses the element itself, and tells whether it takes that. */
  focus(): boolean {
    return receives(this.element)
  }

  /** Focuses what stands there now: no button, which a further press of the same key would set off. */
  focusNeighbour(): Focusable | undefined {
    for (const { parent, index } of this.path) {
      // That is another page by now.
      if (parent.matches('html, body, #root, main')) break
      const { children } = parent
      const neighbour = parent.isConnected && [children[Math.min(index, children.length - 1)], parent].find(standsIn)
      if (neighbour) return neighbour
    }
    if (this.below) return this.below.focus() ? this.below.element : this.below.focusNeighbour()
    // Whoever has left a page begins at the heading of the next, and hears where that is.
    return [...document.querySelectorAll('h1:not([contenteditable] *)')].find(standsIn)
  }
}

/** What has the focus, if anything. */
export function focused(): Focusable | undefined {
  const { activeElement, body } = document
  const canFocus = activeElement instanceof HTMLElement || activeElement instanceof SVGElement
  return canFocus && activeElement !== body ? activeElement : undefined
}

/** The field in which somebody writes. What arrives meanwhile leaves the focus there. */
export function openField(): Focusable | undefined {
  const holder = focused()
  return holder?.matches(OPEN_FIELD) ? holder : undefined
}

function receives(element: Focusable): boolean {
  element.focus({ preventScroll: true })
  return document.activeElement === element
}

function standsIn(element: Element | undefined): element is HTMLElement {
  if (!(element instanceof HTMLElement) || element.matches('button, a, input, select, textarea')) return false
  if (element.hasAttribute('tabindex')) return receives(element)
  element.tabIndex = -1
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true })
  if (receives(element)) return true
  element.removeAttribute('tabindex')
  return false
}
