/** How near to a list's edge, in pixels, a carried thing makes it scroll. */
const EDGE = 48
/** Pixels a second, at the very edge. */
const TOP_SPEED = 900

/** Scrolls the innermost list at whose edge the point lies, as far as it goes in that time. Tells whether one moved. */
export function scrollAtEdge(over: Element | null, x: number, y: number, seconds: number): boolean {
  for (let element = over; element; element = element.parentElement) {
    const isPage = element === document.scrollingElement
    const { overflowX, overflowY } = getComputedStyle(element)
    const box = isPage ? new DOMRect(0, 0, innerWidth, innerHeight) : element.getBoundingClientRect()
    const way = (overflow: string, at: number, start: number, end: number) =>
      isPage || /auto|scroll/.test(overflow) ? pull(at, start, end) * TOP_SPEED * seconds : 0
    const { scrollLeft, scrollTop } = element
    element.scrollBy({
      left: way(overflowX, x, box.left, box.right),
      top: way(overflowY, y, box.top, box.bottom),
      behavior: 'instant',
    })
    if (element.scrollLeft !== scrollLeft || element.scrollTop !== scrollTop) return true
  }
  return false
}

/** From -1 at the start to 1 at the end; 0 away from both. */
function pull(at: number, start: number, end: number): number {
  const edge = Math.min(EDGE, (end - start) / 4)
  const nearness = (distance: number) => Math.min(1, Math.max(0, 1 - distance / edge))
  return nearness(end - at) - nearness(at - start)
}
