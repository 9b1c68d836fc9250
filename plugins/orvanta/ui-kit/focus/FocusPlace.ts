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
  readonly below?: FocusPlace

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
    return element.matches(OPEN_FIELD) && element.isConnected && !element.closest('[inert]')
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
      if (!parent.isConnected) continue
      const neighbour = standIn(children[Math.min(index, children.length - 1)]) ?? standIn(parent)
      if (neighbour) return neighbour
    }
    if (this.below) return this.below.focus() ? this.below.element : this.below.focusNeighbour()
    // Whoever has left a page begins at the heading of the next, and hears where that is.
    for (const heading of document.querySelectorAll('h1:not([contenteditable] *)')) {
      const found = standIn(heading)
      if (found) return found
    }
    return undefined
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

/** The element with the focus, or the row at which Tab enters its list: what has gone may have been about one of them. */
function standIn(element: Element | undefined): Focusable | undefined {
  if (!(element instanceof HTMLElement) || element.matches('button, a, input, select, textarea')) return undefined
  if (element.hasAttribute('tabindex')) return receives(element) ? element : undefined
  const row = element.querySelector<HTMLElement>('[role="option"][tabindex="0"]')
  row?.focus()
  if (row && document.activeElement === row) return row
  element.tabIndex = -1
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true })
  if (receives(element)) return element
  element.removeAttribute('tabindex')
  return undefined
}
