import type { Messages } from '#common/shell/messages.ts'
import { isLow, STUDENTS_HEIGHT, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowOnTop, isWindowVisible } from '#common/shell/windowUtils.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Point, Rect } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { clearPlace, coveredBy } from './clearPlace.ts'

const PAUSE = 1000

/** What a teacher reads first and presses, as far as it is seen, within this distance from the upper and lower edge. */
const findTaken = (reach: number) => `Array.from(document.querySelectorAll(
  'a[href], button, input, select, textarea, summary, h1, [role=button], [role=menuitem], [role=option], [role=tab], [contenteditable=true]'
)).flatMap((element) => {
  if (element.matches(':disabled, [aria-disabled=true]')) return []
  const { x, y, width, height } = element.getBoundingClientRect()
  if (y > ${reach} && y + height < innerHeight - ${reach}) return []
  const seen = width && height && document.elementFromPoint(x + width / 2, y + height / 2)
  return seen && (element.contains(seen) || seen.contains(element)) ? [{ x, y, width, height }] : []
})`

/**
 * Moves the strip off the title and the buttons of the window in front, and off the wheel. One that the teacher has
 * dragged elsewhere stays there.
 */
export function keepStripClear({ windows }: Pick<Shell, 'windows'>, strip: HostWindow<Messages>): void {
  let placed: Point = strip.getBounds()
  let corner = placed.x
  let isDragged = false
  let lastScene = ''

  const look = async () => {
    const bounds = strip.getBounds()
    // With its list open the teacher is at work in it.
    if (!isWindowVisible(strip.id, windows) || bounds.height >= windowHeight + STUDENTS_HEIGHT) return
    const { workArea } = windows.screen.primary()
    const corners = [workArea.x, workArea.x + workArea.width - bounds.width]
    if (bounds.x !== placed.x) {
      isDragged = !corners.includes(bounds.x)
      corner = bounds.x
    } else if (bounds.y !== placed.y && bounds.y !== workArea.y && !isLow(bounds, workArea)) isDragged = true
    placed = bounds
    if (isDragged) return
    const front = [WINDOW_ID.ORVANTA, WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD, WINDOW_ID.SESSION].find((id) =>
      isWindowOnTop(id, windows),
    )
    const wheel = windows.get('wheel')?.getBounds()
    const taken = [...(wheel ? [wheel] : []), ...(await takenIn(front ? windows.get(front) : undefined, bounds.height))]
    // While a page changes, the strip only leaves what it covers.
    const scene = JSON.stringify([front, wheel, taken.length])
    const isNew = scene !== lastScene
    lastScene = scene
    if (isNew && !coveredBy(bounds, taken)) return
    const goal = clearPlace(bounds, { x: corner, y: workArea.y }, taken, workArea)
    const now = strip.getBounds()
    if (now.x !== bounds.x || now.y !== bounds.y || (goal.x === now.x && goal.y === now.y)) return
    placed = goal
    strip.setBounds(goal)
    const isAtLowerEdge = isLow({ ...bounds, ...goal }, workArea)
    strip.setShape(stripShape(bounds.height, isAtLowerEdge))
    await strip.page.evaluate(`void document.body.classList.toggle('mod-low', ${isAtLowerEdge})`)
  }

  let isLooking = false
  const timer = setInterval(() => {
    if (isLooking) return
    isLooking = true
    // A page that is going away, or hangs, has no buttons.
    look()
      .catch(() => {})
      .finally(() => {
        isLooking = false
      })
  }, PAUSE)
  strip.onClosed(() => clearInterval(timer))
}

async function takenIn(window: HostWindow<Messages> | undefined, reach: number): Promise<Rect[]> {
  if (!window) return []
  const { x, y } = window.getBounds()
  const late = new Promise<Rect[]>((resolve) => setTimeout(resolve, PAUSE, []).unref())
  const taken = await Promise.race([window.page.evaluate<Rect[]>(findTaken(reach)), late])
  return taken.map((place) => ({ ...place, x: place.x + x, y: place.y + y }))
}
