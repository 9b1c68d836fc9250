/** Where the focus is, so that it can come back there even when the element has gone. */
export class FocusPlace {
  readonly element: HTMLElement
  /** From the element outwards: each parent, and which of its children leads to the element. */
  private readonly path: { parent: Element; index: number }[] = []

  constructor(element: HTMLElement) {
    this.element = element
    for (let child: Element = element; child.parentElement; child = child.parentElement) {
      const { parentElement: parent } = child
      this.path.push({ parent, index: [...parent.children].indexOf(child) })
    }
  }

  /** A field that could go on being written in has been left on purpose. */
  get isOpenField(): boolean {
    const { element } = this
    return element.matches('input:enabled, textarea:enabled, [contenteditable="true"]') && element.isConnected
  }

  /** Focuses the element itself, and tells whether it takes that. */
  focus(): boolean {
    return receives(this.element)
  }

  /** Focuses what stands there now: no button, which a further press of the same key would set off. */
  focusNeighbour(): HTMLElement | undefined {
    for (const { parent, index } of this.path) {
      // Whoever has left a page or a dialog begins anew.
      if (parent.matches('html, body, #root, main')) return undefined
      const { children } = parent
      const neighbour = parent.isConnected && [children[Math.min(index, children.length - 1)], parent].find(standsIn)
      if (neighbour) return neighbour
    }
    return undefined
  }
}

/** What has the focus, if anything. */
export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined
}

function receives(element: HTMLElement): boolean {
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
