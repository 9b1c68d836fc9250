import type { Place, Placement } from '../../elements/buttons/placeDropdown.ts'

/** What stays free at the page's bottom. */
const EDGE = 10
/** The page's bottom may hide a menu of this height: it opens upwards then. */
const LOWEST = 25

/** Under the anchor, shortened to what the page has left; above it where nothing is left. */
export function placeMenu(align: 'left' | 'right'): Placement {
  return (anchor, menu, page): Place => {
    const end = page.height - EDGE
    let top = anchor.bottom + 5
    let height = menu.height
    if (anchor.top + menu.height > end) {
      top = anchor.bottom + 10
      height = end - top - 20
    }
    if (height <= LOWEST || top + height >= end) {
      height = menu.height
      top = anchor.top - menu.height - 10
    }
    if (top < 0) {
      top = 10
      if (top + height >= end) height = end - top - 20
    }
    const alignedRight = anchor.right - menu.width
    const left = align === 'right' || anchor.left + menu.width > page.width ? alignedRight : anchor.left
    return { top, left, width: menu.width, height: Math.min(menu.height, height + 15) }
  }
}
