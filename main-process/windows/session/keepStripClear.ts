import type { Messages } from '#common/shell/messages.ts'
import { isLow, STUDENTS_HEIGHT, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { findTopWindow, isWindowVisible } from '#common/shell/windowUtils.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Rect } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { type Scene, StripPlace } from './StripPlace.ts'

type Page = Pick<Scene, 'address' | 'buttons' | 'card'>

const PAUSE = 1000

/**
 * What a teacher reads first and presses, as far as it is seen, and the card that is worked on. A button that is off
 * counts, too: it may be on at the next press.
 */
const findTaken = `({
  address: location.href,
  card: document.querySelector('.ov-card-stage .ov-card-sheet')?.getBoundingClientRect().toJSON(),
  buttons: Array.from(document.querySelectorAll(
    'a[href], button, input, label, select, textarea, summary, h1, [role=button], [role=menuitem], [role=option], [role=tab], [role=treeitem], [contenteditable=true], .ov-item-details'
  )).flatMap((element) => {
    const words = document.createRange()
    words.selectNodeContents(element)
    const { x, y, width, height } = (element.matches('h1') ? words : element).getBoundingClientRect()
    if (y > innerHeight || y + height < 0) return []
    const seen = width && height && document.elementFromPoint(x + width / 2, y + height / 2)
    return seen && (element.contains(seen) || seen.contains(element)) ? [{ x, y, width, height }] : []
  }),
})`

/** Has the strip stand where it covers neither the wheel nor what is pressed, and tells it on which side that is. */
export function keepStripClear({ windows }: Pick<Shell, 'windows'>, strip: HostWindow<Messages>): void {
  const place = new StripPlace(strip.getBounds())
  let lastSide = ''

  const look = async () => {
    if (!isWindowVisible(strip.id, windows)) return
    const top = findTopWindow(windows, windows.screen.displayOf(strip.getBounds()))
    const front = [WINDOW_ID.ORVANTA, WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD, WINDOW_ID.SESSION].find(
      (id) => id === top?.id,
    )
    const page = await takenIn(front ? windows.get(front) : undefined)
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

async function takenIn(window: HostWindow<Messages> | undefined): Promise<Page> {
  const nothing: Page = { buttons: [] }
  if (!window) return nothing
  const { x, y } = window.getBounds()
  const late = new Promise<Page>((resolve) => setTimeout(resolve, PAUSE, nothing).unref())
  const { address, buttons, card } = await Promise.race([window.page.evaluate<Page>(findTaken), late])
  const onScreen = (place: Rect) => ({ ...place, x: place.x + x, y: place.y + y })
  return { address, buttons: buttons.map(onScreen), card: card && onScreen(card) }
}
