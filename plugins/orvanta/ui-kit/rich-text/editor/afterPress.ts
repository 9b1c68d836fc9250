let isPressed = false
let waiting: (() => void)[] = []

/**
 * Runs the action at once, or when the press that is under way has ended. A toolbar that comes or goes in the middle of
 * a press would move the page under the finger, and the click would miss.
 */
export function afterPress(action: () => void): void {
  if (isPressed) waiting.push(action)
  else action()
}

function handlePress(): void {
  isPressed = true
}

function handleRelease(): void {
  setTimeout(() => {
    const actions = waiting
    isPressed = false
    waiting = []
    for (const action of actions) action()
  })
}

if (typeof document !== 'undefined') {
  document.addEventListener('mousedown', handlePress, true)
  for (const type of ['mouseup', 'dragend', 'contextmenu', 'keydown']) {
    document.addEventListener(type, () => isPressed && handleRelease(), true)
  }
}
