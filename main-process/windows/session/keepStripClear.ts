import { setTimeout as pause } from 'node:timers/promises'
import type { Messages } from '#common/shell/messages.ts'
import { isLow, STUDENTS_HEIGHT, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { findTopWindow, isWindowVisible } from '#common/shell/windowUtils.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Rect } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { lookAtPage, type PageLook } from './lookAtPage.ts'
import { StripPlace } from './StripPlace.ts'

const PAUSE = 1000
/** Whoever opens the wheel presses one of its buttons soon after. */
const WHEEL_PAUSE = 100
/** Whoever scrolls on sooner is still at it. */
const SCROLL_PAUSE = 600

/** Has the strip stand where it covers neither the wheel nor what is pressed, and tells it on which side that is. */
export function keepStripClear({ windows }: Pick<Shell, 'windows'>, strip: HostWindow<Messages>): void {
  const place = new StripPlace(strip.getBounds())
  let lastSide = ''
  let lastWheel = ''
  let front: string | undefined
  let page: PageLook = { buttons: [] }
  let scrolledAt = -Infinity
  const isScrolling = () => performance.now() - scrolledAt < SCROLL_PAUSE

  const look = async () => {
    const top = isWindowVisible(strip.id, windows)
      ? findTopWindow(windows, windows.screen.displayOf(strip.getBounds()))
      : undefined
    const next = [WINDOW_ID.ORVANTA, WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD, WINDOW_ID.SESSION].find(
      (id) => id === top?.id,
    )
    const { address, isCovered } = page
    // The end of the scrolling is looked for, and not only other buttons.
    page = await takenIn(next ? windows.get(next) : undefined, isScrolling() ? -1 : page.buttons.length)
    front = next
    if (page.hasScrolled) scrolledAt = performance.now()
    // Among buttons that slide past it would jump from one place to the next, and beneath the pointer.
    if (!isScrolling() || page.address !== address || page.isCovered !== isCovered) stand()
  }

  const stand = () => {
    // The session may have ended meanwhile.
    if (!isWindowVisible(strip.id, windows)) return
    const bounds = strip.getBounds()
    // With its list open the teacher is at work in it.
    if (bounds.height >= windowHeight + STUDENTS_HEIGHT) return
    const { workArea } = windows.screen.displayOf(bounds)
    const wheel = windows.get('wheel')?.getBounds()
    const goal = place.next(bounds, { ...page, front, wheel: wheel ? [wheel] : [] }, workArea)
    if (goal.x !== bounds.x || goal.y !== bounds.y) strip.setBounds(goal)
    tellSide({ ...bounds, ...goal }, workArea)
  }

  const tellSide = (bounds: Rect, area: Rect) => {
    const side = {
      isLeft: bounds.x - area.x < area.x + area.width - bounds.x - bounds.width,
      isLow: isLow(bounds, area),
    }
    if (JSON.stringify(side) === lastSide) return
    lastSide = JSON.stringify(side)
    strip.setShape(stripShape(bounds.height, side.isLow))
    windows.events.emit('strip-side', side)
  }

  const watchWheel = async () => {
    await pause(WHEEL_PAUSE, undefined, { ref: false })
    const wheel = JSON.stringify(windows.get('wheel')?.getBounds())
    if (wheel !== lastWheel) stand()
    lastWheel = wheel
  }

  let isOpen = true
  strip.onClosed(() => {
    isOpen = false
  })
  const keepDoing = async (step: () => Promise<void>) => {
    // A page that is going away has no buttons.
    while (isOpen) await step().catch(() => pause(PAUSE, undefined, { ref: false }))
  }
  void keepDoing(look)
  void keepDoing(watchWheel)
}

async function takenIn(window: HostWindow<Messages> | undefined, known: number): Promise<PageLook> {
  if (!window) return pause(PAUSE, { buttons: [] }, { ref: false })
  const { x, y } = window.getBounds()
  const { buttons, rows = [], card, ...page } = await lookAtPage(window.page, known)
  const onScreen = (place: Rect) => ({ ...place, x: place.x + x, y: place.y + y })
  return { ...page, buttons: buttons.map(onScreen), rows: rows.map(onScreen), card: card && onScreen(card) }
}
