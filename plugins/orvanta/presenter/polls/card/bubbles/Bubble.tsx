/*
 * Draws the frame around a bubble's content and turns presses and keys on it into calls to
 * CanvasState. The content is chosen by type through BubbleFactory. The frame never moves itself:
 * a drag is reported to the canvas, and the place it then keeps in its dragged map is observed and
 * drawn here. The view is given the element to watch, and converts between places on the screen
 * and on the canvas.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type CSSProperties, type KeyboardEvent, useId, useLayoutEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { CanvasState } from '../canvas/CanvasState.ts'
import { onCanvas } from '../canvas/onCanvas.ts'
import { type Press, usePress } from '../canvas/usePress.ts'
import type { BubbleRecord } from '../model/BubbleRecord.ts'
import { BubbleFactory } from './BubbleFactory.ts'

export const DISPLAY_MODES = { EDIT: 'edit', COMPACT: 'compact', READ_ONLY: 'read-only' } as const

export interface BubbleProps {
  bubble: BubbleRecord
  canvas: CanvasState
  displayMode: (typeof DISPLAY_MODES)[keyof typeof DISPLAY_MODES]
  showNames: boolean
  menuVisible: boolean
}

/** The frame of every bubble: its place and colour, its count, and the pin from which a connection is drawn. */
export const Bubble = observer(function Bubble(props: BubbleProps) {
  const { bubble, canvas, displayMode, menuVisible } = props
  const { id, type, color, names = [] } = bubble
  const { view } = canvas
  const dragged = canvas.dragged.get(id)
  const element = useRef<HTMLDivElement>(null)
  const nameId = useId()
  // What watchBubble returns is the effect's cleanup. There is no element when the type has no
  // content, hence the check.
  useLayoutEffect(() => (element.current ? view.watchBubble(id, element.current) : undefined), [id, view])
  const Content = BubbleFactory.create(type)

  const pinPress: Press = {
    onMove: (_, place) => canvas.onBubblePinMove(bubble, view.toCanvas(place)),
    // A press may end without a place, and that is passed on as it is instead of being converted.
    onEnd: (place) => canvas.onBubblePinEnd(bubble, place && view.toCanvas(place)),
  }
  const framePress: Press = {
    onMove(way) {
      // The shift is added to the bubble's own place, not to the dragged one, so it must be the
      // whole way since the press began: a shift of 60 takes a bubble from x 100 to 160.
      const shift = view.toCanvasShift(way)
      canvas.onBubbleMove(bubble, { x: bubble.x + shift.x, y: bubble.y + shift.y })
    },
    onEnd: () => canvas.onBubbleEnd(bubble),
  }
  const taps: Press = { onTap: () => canvas.onBubbleTap(bubble), onDoubleTap: () => canvas.onBubbleDoubleTap(bubble) }
  const handlers = usePress((target) => {
    // Controls inside the bubble keep their presses to themselves; a press on them neither starts
    // a drag nor opens the menu.
    if (target.closest('button, textarea')) return undefined
    canvas.onBubbleStart(bubble)
    // Taps mean the same on pin and frame. Only a drag differs: from the pin it draws a
    // connection, elsewhere it moves the bubble.
    return { ...taps, ...(target.closest('.bubble-pin') ? pinPress : framePress) }
  })
  const handleKeyDown = ({ key, target, currentTarget }: KeyboardEvent) => {
    // Keys from controls inside arrive here too, and Enter in a note's text must not count as a
    // tap on the bubble.
    if (target !== currentTarget) return
    if (key === 'Enter') canvas.onBubbleTap(bubble)
    else if (key === 'Escape') canvas.closeMenu()
  }

  // This stands below the hooks, which React needs in the same order at every render.
  if (!Content) return null
  const style = { ...onCanvas(dragged ?? bubble), zIndex: canvas.zIndexes.get(id), '--bubble-color': color }
  return (
    // biome-ignore lint/a11y: a thing on a canvas that holds controls of its own; Enter opens its menu
    <div
      ref={element}
      id={nameId}
      role="group"
      aria-labelledby={nameId}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: as above
      tabIndex={0}
      className={clsx('bubble', BubbleFactory.styleClassOf(type), {
        'mod-beside-card': bubble.hasPollCard,
        selected: menuVisible,
        dragging: dragged,
      })}
      style={style as CSSProperties}
      data-bubble-id={id}
      onKeyDown={handleKeyDown}
      {...handlers}
    >
      <Content {...props} />
      {names.length > 1 && <span className="bubble-badge ov-num">{names.length}</span>}
      {displayMode === DISPLAY_MODES.COMPACT && (
        <span className="bubble-pin" title={lang.presenter.pollCanvas.connect} />
      )}
    </div>
  )
})
