/**
 * Takes the keyboard to what lies over its surroundings. These can't be reached until the returned function gives the
 * keyboard back to where it was.
 */
export function cover(element: HTMLElement): () => void {
  const { activeElement } = document
  const covered = surroundings(element).filter((each) => !each.hasAttribute('inert'))
  for (const each of covered) each.setAttribute('inert', '')
  // Where nobody has used the keyboard yet, a focus would only draw a ring.
  if (activeElement !== document.body) {
    element.querySelector<HTMLElement>('button, input')?.focus({ preventScroll: true })
  }
  return () => {
    for (const each of covered) each.removeAttribute('inert')
    if (activeElement instanceof HTMLElement) activeElement.focus({ preventScroll: true })
  }
}

/** What stands beside the element and its parents, up to the transition or page that holds them. */
function surroundings(element: Element): Element[] {
  const { parentElement } = element
  if (!parentElement) return []
  const siblings = Array.from(parentElement.children).filter((sibling) => sibling !== element)
  return parentElement.matches('.rcsstg, body') ? siblings : [...siblings, ...surroundings(parentElement)]
}
