/*
 * Shows a picture with a numbered marker for each slot and reports where a marker is to go. Spots
 * are percentages of the picture's width and height, so they hold at whatever size it is drawn.
 * Dragging, a press on the picture and the arrow keys all end in onMarkerDrop, and a marker moves
 * only when the caller passes in changed activities. The one state kept here is the marker that
 * waits for a press on its new spot.
 */
import './label-image.css'
import clsx from 'clsx'
import { type ComponentProps, type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import type { Question } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { DnD, type DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import { imageOf, type Spot, spotOf } from '../../rules/markers.ts'

export interface LabelImageMarkerProps {
  /** As it is stored. */
  backgroundImage?: string
  activities?: readonly Question[]
  /**
   * The caller's selection, told to assistive technology as the pressed state. It is separate from
   * the marker picked up for a move.
   */
  selectedMarkerIdx?: number
  /** The markers that are shown as wrong. */
  faulty?: readonly number[]
  /**
   * Without it a press still selects a marker, but no drag, press on the picture or arrow moves
   * it.
   */
  markersCanDrag?: boolean
  /**
   * Draws plain numbers in place of buttons, so markers can be neither selected nor moved.
   */
  readOnly?: boolean
  /** What stands at a marker, on the side that has more room. */
  renderBeside?: (index: number) => ReactNode
  onMarkerSelect?: (index: number) => void
  /** The spot may lie beside the picture: `moveMarker` stores it. */
  onMarkerDrop?: (index: number, spot: Spot) => void
}

/**
 * Both numbers are measured from the viewport, like the picture's bounding box, so they can be
 * subtracted without regard to scrolling.
 */
interface Pointer {
  clientX: number
  clientY: number
}

/**
 * Steps in percent of the picture. The top grows downwards, so the up arrow takes away.
 */
const ARROWS: Record<string, Spot> = {
  ArrowLeft: { left: -1, top: 0 },
  ArrowRight: { left: 1, top: 0 },
  ArrowUp: { left: 0, top: -1 },
  ArrowDown: { left: 0, top: 1 },
}
const LONG_STEP = 10

/**
 * Takes drops but can't be dragged, and LabelMarker is the reverse. Both are made once, outside
 * the component: made during a render, they would be new component types each time, and React
 * would mount the markers again and lose the focus.
 */
const Area = DnD('LabelImageMarker', ({ children }: { children: ReactNode }) => children, { draggable: false })

const LabelMarker = DnD(
  'LabelImageMarker',
  ({ button, isDragging }: { button: ComponentProps<'button'> } & DnDState) => (
    <button type="button" {...button} className={clsx(button.className, 'ov-grip', isDragging && 'is-dragging')} />
  ),
  { droppable: false },
)

/** A picture with numbered markers. They are moved by dragging, by a press on one and then on its spot, or by arrows. */
export function LabelImageMarker({
  backgroundImage,
  activities = [],
  selectedMarkerIdx,
  faulty = [],
  markersCanDrag = false,
  readOnly,
  renderBeside,
  onMarkerSelect,
  onMarkerDrop,
}: LabelImageMarkerProps) {
  const picture = useRef<HTMLImageElement>(null)
  const [picked, setPicked] = useState<number>()
  const texts = lang.assessmentQuestionLabelImage
  const address = imageOf({ metadata: { styles: { backgroundImage } } })
  // Has to stay below the hooks, which React needs in the same order at every render.
  if (!address) return <div className="ov-label-image mod-empty" />

  const moveTo = (index: number, { clientX, clientY }: Pointer) => {
    // Measured at the moment of the move, since the picture may have been scrolled or resized. For
    // a picture 400 wide that starts at 100, a pointer at 300 gives (300 - 100) / 400 * 100 = 50,
    // and one at 60 gives -10.
    const { left, top, width, height } = picture.current!.getBoundingClientRect()
    // Ends the wait after a drag as well, or the next press on the picture would move the marker
    // once more.
    setPicked(undefined)
    onMarkerDrop?.(index, { left: ((clientX - left) / width) * 100, top: ((clientY - top) / height) * 100 })
  }
  const handleKeyDown = (event: KeyboardEvent, index: number, { left, top }: Spot) => {
    const arrow = ARROWS[event.key]
    if (event.key === 'Escape') setPicked(undefined)
    if (!arrow || !markersCanDrag) return
    // Keeps the page from scrolling along with the marker. Keys that move nothing have returned by
    // now and keep their usual effect.
    event.preventDefault()
    const step = event.shiftKey ? LONG_STEP : 1
    // Counts from the spot drawn last: at left 48, the right arrow gives 49, and with Shift 58.
    onMarkerDrop?.(index, { left: left + arrow.left * step, top: top + arrow.top * step })
  }
  const handlePress = (index: number) => {
    // A second press on the same marker puts it down again, and a press on another picks up that
    // one instead. The selection is reported in either case.
    setPicked(markersCanDrag && picked !== index ? index : undefined)
    onMarkerSelect?.(index)
  }
  const renderMarker = (index: number, spot: Spot) => {
    if (readOnly) return <span className="ov-label-marker">{index + 1}</span>
    const button: ComponentProps<'button'> = {
      className: clsx('ov-label-marker', faulty.includes(index) && 'mod-faulty', picked === index && 'mod-picked'),
      'aria-label': stringFormat(texts.marker, index + 1),
      'aria-pressed': index === selectedMarkerIdx,
      children: index + 1,
      onClick: () => handlePress(index),
      onKeyDown: (event) => handleKeyDown(event, index, spot),
    }
    return (
      <LabelMarker
        button={button}
        canDrag={markersCanDrag}
        onDrop={(_, __, pointer) => moveTo(index, pointer as Pointer)}
      />
    )
  }
  // A press on the picture moves the waiting marker only if its slot is still in the list, which
  // may have become shorter since it was picked.
  return (
    <Area>
      <div className={clsx('ov-label-image', picked !== undefined && 'mod-awaits')}>
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard moves a marker with the arrows */}
        <img
          ref={picture}
          src={FetchClient.reconstitueUrl(address)}
          alt={texts.image}
          draggable={false}
          onClick={(event) => picked !== undefined && activities[picked] && moveTo(picked, event)}
        />
        <ol>
          {activities.map((slot, index) => {
            // Also decides the side for what stands beside the marker: above 50 it goes on the
            // left, and at exactly 50 on the right.
            const spot = spotOf(slot, index)
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: ids change on saving, while a marker may have the focus
              <li key={index} style={{ left: `${spot.left}%`, top: `${spot.top}%` }}>
                {renderMarker(index, spot)}
                {renderBeside && (
                  <div className={clsx('ov-label-image__beside', spot.left > 50 ? 'on-left' : 'on-right')}>
                    {renderBeside(index)}
                  </div>
                )}
              </li>
            )
          })}
        </ol>
      </div>
    </Area>
  )
}
