/** A mouse's side buttons are none of the page's: they go back and forward, and what is open hears of that. */
const SIDE_BUTTONS = [3, 4]

/**
 * Reports every mouse press and touch on the page before the pressed element learns of it.
 * Gives back the function that ends the watch.
 */
export function watchPresses(onPress: (target: Node) => void): () => void {
  const handlePress = (event: MouseEvent | TouchEvent) => {
    if ('button' in event && SIDE_BUTTONS.includes(event.button)) return
    onPress(event.composedPath()[0] as Node)
  }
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
