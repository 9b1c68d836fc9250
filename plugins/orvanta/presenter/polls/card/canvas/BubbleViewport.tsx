/*
 * Shows the part of the canvas around view.focus at view.scale, and turns presses on the empty
 * layer into panning or a new note. The view holds the position; this component reads it and hands
 * changes back.
 */
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { CanvasState } from './CanvasState.ts'
import { onCanvas } from './onCanvas.ts'
import { usePress } from './usePress.ts'

const { WIDTH, HEIGHT } = POLLING_CARD.CANVAS

/** The window on the canvas. A drag on empty canvas moves it. */
export const BubbleViewport = observer(function BubbleViewport(props: { canvas: CanvasState; children: ReactNode }) {
  const { canvas, children } = props
  const { view } = canvas
  const handlers = usePress((target) => {
    // A press on a bubble or a line has another target and is left to them.
    if (target !== view.layer) return undefined
    // The focus is read once, at the press, and each move is taken off this start, not off the
    // last move.
    const { x, y } = view.focus
    canvas.onViewportMoveStart()
    return {
      onMove(way) {
        const shift = view.toCanvasShift(way)
        view.panTo({ x: x - shift.x, y: y - shift.y })
      },
      onDoubleTap: (place) => canvas.onViewportDoubleTap(view.toCanvas(place)),
    }
  })
  const { left, top } = onCanvas(view.focus)
  // The translation is written after the scale, so it counts in canvas pixels and is scaled with
  // the rest.
  const transform = `scale(${view.scale}) translate(${-left}px, ${-top}px)`
  return (
    <div className="bubble-viewport" {...handlers}>
      <div
        ref={(layer) => {
          // The function is new at each render, so React calls it with null in between; the former
          // layer is kept then.
          view.layer = layer ?? view.layer
        }}
        className="bubble-canvas"
        style={{ width: WIDTH, height: HEIGHT, transform }}
      >
        {children}
      </div>
    </div>
  )
})
