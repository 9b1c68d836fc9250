/*
 * Shows a picture on which dots are set by a press, dragged with the pointer or moved with the
 * arrow keys. The points belong to the parent: a change goes through setDot, which hands a new
 * list to onChange, and the dot moves once that list comes back as a prop. Positions are shares of
 * the picture's size, so they hold however large it is shown.
 */
import { type KeyboardEvent, type MouseEvent, type PointerEvent, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { DiagramPoint } from './diagramData.ts'

export interface DotEditorProps {
  address: string
  /** One entry for each row that may have a dot. A press on the picture fills the first that is null. */
  points: (DiagramPoint | null)[]
  onChange: (points: (DiagramPoint | null)[]) => void
}

const KEY_STEP = 0.01
const DIRECTIONS: Record<string, [right: number, down: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** The diagram's picture with its numbered dots. */
export function DotEditor({ address, points, onChange }: DotEditorProps) {
  const texts = lang.activity.builder.templates.labeled
  const picture = useRef<HTMLImageElement>(null)
  /** From the pointer to the centre of the dot that it holds. */
  const grip = useRef<DiagramPoint>({ left: 0, top: 0 })
  // It is -1 when no entry is null; the picture then stays a button but ignores presses.
  const next = points.indexOf(null)

  function setDot(row: number, { left, top }: DiagramPoint): void {
    // A share of 0.12345 is kept as 0.123, and a drag beyond the right edge to 1.2 as 1.
    const inside = (share: number) => Math.round(Math.min(1, Math.max(0, share)) * 1000) / 1000
    onChange(points.with(row, { left: inside(left), top: inside(top) }))
  }

  function locate({ clientX, clientY }: MouseEvent): DiagramPoint {
    const { left, top, width, height } = picture.current!.getBoundingClientRect()
    return { left: (clientX - left) / width, top: (clientY - top) / height }
  }

  /** The keyboard's dot begins in the middle. */
  function handlePictureClick(event: MouseEvent): void {
    // A click raised from the keyboard has a detail of 0 and no pointer position worth reading.
    if (next >= 0) setDot(next, event.detail === 0 ? { left: 0.5, top: 0.5 } : locate(event))
  }

  function handleGrip(event: PointerEvent, point: DiagramPoint): void {
    const { left, top } = locate(event)
    // A dot at 0.5 that is gripped at 0.52 keeps an offset of -0.02, so it doesn't jump to centre
    // itself under the pointer.
    grip.current = { left: point.left - left, top: point.top - top }
    // With the capture, moves still arrive when the pointer runs ahead of the dot.
    event.currentTarget.setPointerCapture(event.pointerId)
  }

  function handleDrag(event: PointerEvent, row: number): void {
    // Moves also arrive when the pointer merely passes over a dot; the capture tells a drag from
    // these.
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return
    const { left, top } = locate(event)
    setDot(row, { left: left + grip.current.left, top: top + grip.current.top })
  }

  function handleKey(event: KeyboardEvent, row: number, { left, top }: DiagramPoint): void {
    const [right, down] = DIRECTIONS[event.key] ?? []
    // Other keys leave before preventDefault, so that Tab and Enter keep their usual effect.
    if (right === undefined || down === undefined) return
    // One hundredth of the picture, or five with Shift.
    const step = KEY_STEP * (event.shiftKey ? 5 : 1)
    event.preventDefault()
    setDot(row, { left: left + right * step, top: top + down * step })
  }

  return (
    <div className="ov-dot-editor">
      <button
        type="button"
        className="ov-dot-editor__picture"
        aria-label={next < 0 ? texts.allSet : stringFormat(texts.setDot, next + 1)}
        aria-disabled={next < 0}
        onClick={handlePictureClick}
      >
        <img ref={picture} src={address} alt="" draggable={false} />
      </button>
      {points.map(
        (point, row) =>
          point && (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its row
              key={row}
              type="button"
              className="ov-dot-editor__dot ov-num"
              style={{ left: `${point.left * 100}%`, top: `${point.top * 100}%` }}
              aria-label={stringFormat(texts.dot, row + 1)}
              onPointerDown={(event) => handleGrip(event, point)}
              onPointerMove={(event) => handleDrag(event, row)}
              onKeyDown={(event) => handleKey(event, row, point)}
            >
              {row + 1}
            </button>
          ),
      )}
    </div>
  )
}
