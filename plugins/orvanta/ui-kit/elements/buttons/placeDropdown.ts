import type { Edges, Size } from '#foundation/utils/geometry.ts'

export interface Place {
  top: number
  left: number
  width: number
  height: number
}

/** Where a menu of the given natural size goes on a page of the given size when it belongs to the anchor. */
export type Placement = (anchor: Edges, menu: Size, page: Size) => Place

const GAP = 5
const GAP_ABOVE = 10

interface Preferences {
  preferSideAlign?: boolean
  preferTopAlign?: boolean
}

/** Whole below the trigger, else whole above it, else whole beside it, else shortened where there is more room. */
export function placeDropdown(
  trigger: Edges,
  menu: Size,
  page: Size,
  { preferSideAlign = false, preferTopAlign = false }: Preferences = {},
): Place {
  const width = Math.min(menu.width, page.width)
  const roomAbove = trigger.top - GAP_ABOVE
  const roomBelow = page.height - trigger.bottom - GAP
  const fits = menu.height <= Math.max(roomAbove, roomBelow)
  const beside = findPlaceBeside(trigger, width, page.width)
  if (beside !== undefined && (preferSideAlign || !fits)) {
    const height = Math.min(menu.height, page.height)
    return { left: beside, width, top: Math.max(0, Math.min(trigger.top - GAP_ABOVE, page.height - height)), height }
  }
  const isAbove = fits ? menu.height > roomBelow || (preferTopAlign && menu.height <= roomAbove) : roomAbove > roomBelow
  const height = Math.min(menu.height, isAbove ? roomAbove : roomBelow)
  const top = isAbove ? roomAbove - height : trigger.bottom + GAP
  return { left: alignWith(trigger, width, page.width), width, top, height }
}

/** In line with the trigger's left edge, else with its right one, else in the page's middle. */
function alignWith(trigger: Edges, width: number, page: number): number {
  const places = [trigger.left - GAP, trigger.right + GAP - width]
  return places.find((left) => left >= 0 && left + width <= page) ?? Math.round((page - width) / 2)
}

function findPlaceBeside(trigger: Edges, width: number, page: number): number | undefined {
  const places = [trigger.right + GAP, trigger.left - GAP - width]
  return places.find((left) => left >= 0 && left + width <= page)
}

/** The same placement with right and left exchanged: for menus in line with the trigger's end, and for right-to-left. */
export function mirrored(place: Placement): Placement {
  return ({ top, bottom, left, right }, menu, page) => {
    const anchor = { top, bottom, left: page.width - right, right: page.width - left }
    const placed = place(anchor, menu, page)
    return { ...placed, left: page.width - placed.left - placed.width }
  }
}
