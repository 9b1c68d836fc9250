let last: { x: number; y: number } | undefined

/** Some boards report a resting finger as mouse moves without end; only those that move pass. */
export const GhostMouseMoveFilter = {
  /** More than once is as good as once. */
  start: () => document.body.addEventListener('mousemove', filter),
}

function filter(event: MouseEvent): void {
  const { pageX: x, pageY: y } = event
  if (last?.x === x && last.y === y) {
    event.preventDefault()
    event.stopPropagation()
  } else {
    last = { x, y }
  }
}
