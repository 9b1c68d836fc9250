/*
 * Turns one drag of the primary pointer into a crop rectangle in the page's own pixels. The press
 * stores the start, moves redraw the marker from it, and the release measures the drag afresh. An
 * area that is large enough goes to onSelect; a smaller one counts as cancelling.
 */
import { type PointerEvent, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { CropRect } from '#common/shell/messages.ts'
import type { Point } from '#host/types.ts'
import { draggedArea, isMeant, withBothEnds } from './draggedArea.ts'

interface AreaSourceProps {
  onSelect(area: CropRect): void
  onCancel(): void
}

/** Dims the screen's picture and lets the teacher drag out a part of it. */
export function AreaSource({ onSelect, onCancel }: AreaSourceProps) {
  const [start, setStart] = useState<Point>()
  const [area, setArea] = useState<CropRect>()

  const handlePointerDown = (event: PointerEvent) => {
    if (!event.isPrimary || event.button !== 0) return
    // Once captured, the pointer's moves and release arrive here even when it leaves the element.
    event.currentTarget.setPointerCapture(event.pointerId)
    setStart(placeOf(event))
  }
  const handlePointerUp = (event: PointerEvent) => {
    if (!start || !event.isPrimary) return
    const dragged = draggedArea(start, placeOf(event))
    setStart(undefined)
    // The marker shows the bare distance, but a drag from 100 to 340 hands on a width of 241.
    if (isMeant(dragged)) onSelect(withBothEnds(dragged))
    else onCancel()
  }
  return (
    <div
      className="area-source"
      role="presentation"
      onPointerDown={handlePointerDown}
      onPointerMove={(event) => start && event.isPrimary && setArea(draggedArea(start, placeOf(event)))}
      onPointerUp={handlePointerUp}
      onPointerCancel={onCancel}
    >
      {!area && <p className="area-source__hint">{i18n.components.panels.Screenshot.dragArea}</p>}
      {area && <div className="area-source__marker" style={area} />}
    </div>
  )
}

function placeOf({ clientX, clientY }: PointerEvent): Point {
  return { x: clientX, y: clientY }
}
