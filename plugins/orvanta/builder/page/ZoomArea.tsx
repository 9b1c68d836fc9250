import clsx from 'clsx'
import {
  type ReactNode,
  type Ref,
  type TouchEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react'
import type { Size } from '#foundation/utils/geometry.ts'

/** The stage's own room around a card. */
const MARGIN = 48

interface ZoomAreaProps {
  ref?: Ref<HTMLDivElement>
  /** The card as it is drawn while it is zoomed; without it the card fits. */
  zoomedSize?: Size
  /** The card stands for the screen: it has no room around it, and doesn't scroll. */
  isScreen?: boolean
  /** Two fingers move the view, where they don't draw. */
  pansByTouch: boolean
  children: ReactNode
}

/** Gives a zoomed card the room that it needs, and scrolls over it. What was in the middle stays there. */
export function ZoomArea({ ref, zoomedSize, isScreen, pansByTouch, children }: ZoomAreaProps) {
  const area = useRef<HTMLDivElement>(null)
  useImperativeHandle(ref, () => area.current!)
  const middle = useRef({ x: 0.5, y: 0.5 })
  const fingers = useRef<{ x: number; y: number }>(undefined)
  const margin = isScreen ? 0 : MARGIN
  const [width, height] = zoomedSize ? [zoomedSize.width + margin, zoomedSize.height + margin] : []

  useLayoutEffect(() => {
    if (!width || !height || isScreen) {
      middle.current = { x: 0.5, y: 0.5 }
      return
    }
    const { clientWidth, clientHeight } = area.current!
    area.current!.scrollTo(middle.current.x * width - clientWidth / 2, middle.current.y * height - clientHeight / 2)
  }, [width, height, isScreen])

  const handleScroll = () => {
    const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = area.current!
    middle.current = {
      x: (scrollLeft + clientWidth / 2) / scrollWidth,
      y: (scrollTop + clientHeight / 2) / scrollHeight,
    }
  }
  const handleTouches = ({ type, touches }: TouchEvent) => {
    const [one, other] = [touches[0], touches[1]]
    const before = fingers.current
    const now =
      one && other ? { x: (one.clientX + other.clientX) / 2, y: (one.clientY + other.clientY) / 2 } : undefined
    if (pansByTouch && type === 'touchmove' && before && now) area.current!.scrollBy(before.x - now.x, before.y - now.y)
    fingers.current = now
  }
  return (
    <div
      ref={area}
      className={clsx('ov-zoom-area', isScreen && 'mod-screen')}
      dir="ltr"
      onScroll={handleScroll}
      onTouchStartCapture={handleTouches}
      onTouchMoveCapture={handleTouches}
    >
      <div className="ov-zoom-area__room" style={{ width, height }}>
        {children}
      </div>
    </div>
  )
}

/** A whiteboard's card lies on the screen pixel for pixel, and covers another one too, such as a projector that has come. */
export function useScreenScale(card: Size): number {
  const fit = () => Math.min(screen.availWidth / card.width, screen.availHeight / card.height) || 1
  return useSyncExternalStore(subscribeToResize, fit)
}

function subscribeToResize(notify: () => void): () => void {
  addEventListener('resize', notify)
  return () => removeEventListener('resize', notify)
}

/** The scale at which a card fills the area. */
export function fittingScale(area: HTMLElement | null, card: Size): number {
  if (!area?.clientWidth) return 1
  return Math.min((area.offsetWidth - MARGIN) / card.width, (area.offsetHeight - MARGIN) / card.height)
}
