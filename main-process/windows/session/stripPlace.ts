import type { Point, Rect } from '#host/types.ts'
import { isOffScreen, movedOnto } from '#host/windowRules.ts'

export type Side = 'left' | 'right'

/** Where the strip stands: where the teacher has it, but in the other corner while the wheel is there. */
export function besideWheel(home: Rect, wheel: Rect | undefined, area: Rect): Point {
  const { x, y } = movedOnto(home, area)
  if (!wheel || !overlap(wheel, { ...home, x, y })) return { x, y }
  return { x: sideOf(home, area) === 'left' ? area.x + area.width - home.width : area.x, y: area.y }
}

export function sideOf(strip: Rect, area: Rect): Side {
  return strip.x + strip.width / 2 < area.x + area.width / 2 ? 'left' : 'right'
}

/** Whether it stands in one of the upper corners, where the pages below leave it room. */
export function isInCorner({ x, y, width }: Rect, area: Rect): boolean {
  return y === area.y && (x === area.x || x + width === area.x + area.width)
}

const overlap = (one: Rect, other: Rect) => !isOffScreen(one, other)
