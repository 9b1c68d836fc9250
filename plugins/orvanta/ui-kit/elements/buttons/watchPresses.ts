/**
 * Reports every mouse press and touch on the page before the pressed element learns of it.
 * Gives back the function that ends the watch.
 */
export function watchPresses(onPress: (target: Node) => void): () => void {
  const handlePress = (event: Event) => onPress(event.composedPath()[0] as Node)
  const options = { capture: true, passive: true }
  document.body.addEventListener('mousedown', handlePress, options)
  document.body.addEventListener('touchstart', handlePress, options)
  return () => {
    document.body.removeEventListener('mousedown', handlePress, options)
    document.body.removeEventListener('touchstart', handlePress, options)
  }
}

/** Reports the presses that fall outside an element; none while there is no element. */
export function watchOutsidePresses(element: () => Element | null | undefined, onPress: (target: Node) => void) {
  return watchPresses((target) => {
    const inside = element()
    if (inside && !inside.contains(target)) onPress(target)
  })
}
