import './previews.css'
import { type KeyboardEvent, type PointerEvent, type ReactNode, type TouchEvent, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'

const SWIPE = 48

interface PagedFrameProps {
  /** Counted from 1. */
  page: number
  total: number
  caption: ReactNode
  /** In the place of the buttons and the caption; null for none. */
  pager?: ReactNode
  onPageDidChange: (page: number) => void
  children: ReactNode
}

/** One page of several, turned by its buttons, the arrow keys or a swipe. */
export function PagedFrame({ page, total, caption, pager, onPageDidChange, children }: PagedFrameProps) {
  const frame = useRef<HTMLDivElement>(null)
  const touch = useRef<{ x: number; y: number }>(undefined)
  const { previous, next } = lang.core.list
  const turnTo = (wanted: number) => {
    if (wanted < 1 || wanted > total || wanted === page) return
    // A button that is switched off would take the keys along.
    if ((wanted === 1 || wanted === total) && frame.current?.contains(document.activeElement)) frame.current.focus()
    onPageDidChange(wanted)
  }
  const forward = () => (frame.current && getComputedStyle(frame.current).direction === 'rtl' ? -1 : 1)
  const handleKey = (event: KeyboardEvent) => {
    const goals: Record<string, number> = {
      ArrowRight: page + forward(),
      ArrowLeft: page - forward(),
      Home: 1,
      End: total,
    }
    const goal = goals[event.key]
    if (goal === undefined || (event.target as Element).closest('input, textarea, audio, video')) return
    event.preventDefault()
    event.stopPropagation()
    turnTo(goal)
  }
  const handlePress = ({ pointerType, clientX: x, clientY: y }: PointerEvent) => {
    touch.current = pointerType === 'mouse' ? undefined : { x, y }
  }
  /** What is dragged on the page itself turns none. */
  const handleTouch = (event: TouchEvent) => {
    if (event.isDefaultPrevented()) touch.current = undefined
  }
  const handleRelease = ({ clientX, clientY }: PointerEvent) => {
    const { x = clientX, y = clientY } = touch.current ?? {}
    touch.current = undefined
    if (Math.abs(x - clientX) > Math.max(SWIPE, Math.abs(y - clientY)))
      turnTo(page + Math.sign(x - clientX) * forward())
  }
  return (
    // biome-ignore lint/a11y: it hears the keys of all that is inside, and takes the focus when its page is pressed
    <div ref={frame} className="ov-paged" tabIndex={-1} onKeyDown={handleKey}>
      <div
        className="ov-paged__page"
        onPointerDownCapture={handlePress}
        onTouchStart={handleTouch}
        onPointerUpCapture={handleRelease}
      >
        {children}
      </div>
      {pager === undefined ? (
        <div className="ov-paged__pager" data-repeats>
          <IconButton
            icon="p-icon-chevron-left"
            label={previous}
            disabled={page <= 1}
            onClick={() => turnTo(page - 1)}
          />
          <div className="ov-paged__caption ov-num" aria-live="polite">
            {caption}
          </div>
          <IconButton
            icon="p-icon-chevron-right"
            label={next}
            disabled={page >= total}
            onClick={() => turnTo(page + 1)}
          />
        </div>
      ) : (
        pager
      )}
    </div>
  )
}
