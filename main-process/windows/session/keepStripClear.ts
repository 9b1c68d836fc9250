import type { Messages } from '#common/shell/messages.ts'
import { STUDENTS_HEIGHT, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowVisible } from '#common/shell/windowUtils.ts'
import type { HostPage, HostWindow } from '#host/main/types.ts'
import type { Rect } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { besideWheel, isInCorner, type Side, sideOf } from './stripPlace.ts'

/** Whoever opens the wheel presses one of its buttons soon after. */
const PAUSE = 100

const PAGES = [WINDOW_ID.ORVANTA, WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD, WINDOW_ID.SESSION]

/** Moves the strip out of the wheel's way, and has the pages on its screen leave it room while it belongs into an upper corner. */
export function keepStripClear({ windows }: Pick<Shell, 'windows'>, strip: HostWindow<Messages>): void {
  let home = strip.getBounds()
  let last = home
  let lastScene = ''
  let lastSide: Side | undefined
  const told = new Map<HostPage<Messages>, string>()

  const stand = () => {
    const bounds = strip.getBounds()
    const wheel = windows.get('wheel')?.getBounds()
    const scene = JSON.stringify([bounds, wheel])
    const isMoving = scene !== lastScene
    lastScene = scene
    // Under a finger it would jump away.
    if (isMoving) return
    const isMoved = bounds.x !== last.x || bounds.y !== last.y
    home = { ...(isMoved ? bounds : home), width: bounds.width, height: bounds.height }
    const { workArea } = windows.screen.displayOf(home)
    const goal = besideWheel(home, wheel, workArea)
    if (goal.x !== bounds.x || goal.y !== bounds.y) strip.setBounds(goal)
    last = { ...home, ...goal }
    const side = sideOf(last, workArea)
    if (side !== lastSide) windows.events.emit('strip-side', side)
    lastSide = side
  }

  const makeRoom = (isShown: boolean) => {
    const display = windows.screen.displayOf(home)
    const side = isShown && isInCorner(home, display.workArea) ? sideOf(home, display.workArea) : undefined
    for (const id of PAGES) {
      const window = windows.get(id)
      if (!window) continue
      const isBeside = windows.screen.displayOf(window.getBounds()).id === display.id
      tell(window.page, roomScript(isBeside ? side : undefined, home))
    }
  }

  const tell = (page: HostPage<Messages>, script: string) => {
    if (!told.has(page)) page.onLoaded(() => told.set(page, ''))
    if (told.get(page) === script) return
    told.set(page, script)
    // One that is going away is told once the next has loaded.
    page.evaluate(script).catch(() => {})
  }

  const timer = setInterval(() => {
    const isShown = isWindowVisible(strip.id, windows)
    if (isShown) stand()
    makeRoom(isShown)
  }, PAUSE).unref()
  strip.onClosed(() => {
    clearInterval(timer)
    makeRoom(false)
  })
}

/** With its list of students open, the strip covers what it likes: the teacher is at work in it. */
function roomScript(side: Side | undefined, { height }: Rect): string {
  const closed = height >= windowHeight + STUDENTS_HEIGHT ? height - STUDENTS_HEIGHT : height
  return `{
    const { dataset, style } = document.documentElement
    ${side ? `dataset.strip = '${side}'` : 'delete dataset.strip'}
    style.setProperty('--ov-strip-height', '${side ? closed : 0}px')
  }`
}
