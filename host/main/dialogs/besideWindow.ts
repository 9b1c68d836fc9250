import type { Rect, Size } from '../../types.ts'
import { movedOnto } from '../../windowRules.ts'

/** From the window's middle: room for what it may unfold there. */
const REACH = 190
const MARGIN = 8

/** A place at the lower edge of the screen and at the window's side, towards the middle. */
export function besideWindow(size: Size, window: Rect, workArea: Rect): Rect {
  const middle = window.x + window.width / 2
  const isLeft = middle > workArea.x + workArea.width / 2
  const x = Math.round(isLeft ? middle - REACH - size.width : middle + REACH)
  return movedOnto({ x, y: workArea.y + workArea.height - size.height - MARGIN, ...size }, workArea)
}
