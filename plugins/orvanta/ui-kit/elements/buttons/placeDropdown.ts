import type { Size } from '#foundation/utils/geometry.ts'

export interface Box {
  top: number
  left: number
  bottom: number
  right: number
}

export interface Place {
  top: number
  left: number
  width: number
  height: number
}

/** Where a menu of the given natural size goes on a page of the given size when it belongs to the anchor. */
export type Placement = (anchor: Box, menu: Size, page: Size) => Place

interface Preferences {
  preferSideAlign?: boolean
  preferTopAlign?: boolean
}

/** Below the trigger and in line with it; beside, above or shortened where the page ends. */
export function placeDropdown(
  trigger: Box,
  menu: Size,
  page: Size,
  { preferSideAlign = false, preferTopAlign = false }: Preferences = {},
): Place {
  const leftAligned = trigger.left - 5
  const rightSide = trigger.right + 5
  const width = Math.min(menu.width, page.width)
  let left = 0
  let rightEdge = width
  if (width !== page.width) {
    rightEdge = rightSide + width
    if (rightEdge > page.width || !preferSideAlign) rightEdge = leftAligned + width
    if (rightEdge > page.width) rightEdge = preferSideAlign ? leftAligned : rightSide
    if (rightEdge - width < 0) rightEdge = rightSide
    left = rightEdge - width
    if (left < 0 || left + width > page.width) left = Math.round((page.width - width) / 2)
  }
  const isAligned = left === leftAligned || rightEdge === rightSide
  return { left, width, ...placeVertically(trigger, menu.height, page.height, isAligned, preferTopAlign) }
}

function placeVertically(trigger: Box, natural: number, page: number, isAligned: boolean, preferTopAlign: boolean) {
  const above = trigger.top - 10
  const below = trigger.bottom + 5
  let height = Math.min(natural, page)
  if (height === page) return { top: 0, height }
  const start = !isAligned ? above : preferTopAlign ? above - height : below
  let top = start
  if (start + height > page) {
    const room = page - (isAligned ? below : above)
    const end = isAligned ? above : below
    top = end - height
    if (top < 0) {
      height = Math.max(end, room)
      top = end < room ? page - room : 0
    }
  }
  if (top < 0 || top + height > page) top = Math.round((page - height) / 2)
  return { top, height }
}

/** The same placement with right and left exchanged: for menus in line with the trigger's end, and for right-to-left. */
export function mirrored(place: Placement): Placement {
  return ({ top, bottom, left, right }, menu, page) => {
    const anchor = { top, bottom, left: page.width - right, right: page.width - left }
    const placed = place(anchor, menu, page)
    return { ...placed, left: page.width - placed.left - placed.width }
  }
}
