/*
 * Lets a box be dragged around handwriting, has the pen strokes in it read as text or as a
 * formula, and hands over a conversion once the reading is accepted. A press starts the drag, the
 * drop starts the reading, and the reading then drives both the frame and the label. State holds
 * what is drawn, while a ref holds what late answers and handlers must see at once. The card's ink
 * isn't changed here: the result leaves through a callback.
 */
import '../controls/controls.css'
import './ink.css'
import { useEffect, useRef, useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { MathTypesetView } from '#ui-kit/rich-text/math/MathTypesetView.tsx'
import type { Component } from '../../model/Component.ts'
import { flushPendingChanges } from '../card/pendingChanges.ts'
import { SvgLayer } from '../card/SvgLayer.tsx'
import type { PointerPlace } from '../controls/createPointerEvents.ts'
import { Marquee } from '../controls/DragMarksView.tsx'
import { followDrag } from '../controls/followDrag.ts'
import { useSurfacePresses } from '../controls/useSurfacePresses.ts'
import { type Box, boxAround, type Point } from '../geometry/Point.ts'
import { convertHandwriting, getSelectionBox, strokesWithin, type TextConversion, withErasers } from './handwriting.ts'
import { PEN_MODE, PenState } from './PenState.ts'
import { recognizeText } from './recognition.ts'

export interface TextRecognitionSelectionLayerProps {
  width: number
  height: number
  scaleFactor: number
  /** The card's scribbles, backmost first. */
  composition: readonly Component[]
  getRelativePoint?(place: Pick<PointerPlace, 'clientX' | 'clientY'>): Point
  onTextDidConvert?(conversion: TextConversion): unknown
}

interface Reading {
  strokes: Component[]
  isMath: boolean
  /** None while the service is at work. */
  text?: string
}

/** Room for the label above the strokes, in pixels; with less it goes below them. */
const LABEL_ROOM = 76

/** A box is dragged around handwriting; what the shell reads in it shows as a label, and replaces it when accepted. */
export function TextRecognitionSelectionLayer(props: TextRecognitionSelectionLayerProps) {
  const { width, height, scaleFactor, getRelativePoint = () => ({ x: 0, y: 0 }), onTextDidConvert } = props
  const [marquee, setMarquee] = useState<Box>()
  const [reading, setReading] = useState<Reading>()
  const surface = useRef<SVGSVGElement>(null)
  // One object for the component's whole life, changed in place: an answer that comes some renders
  // later finds the current ink and request here, not those of the render in which it was asked
  // for.
  const now = useRef<{ ink: readonly Component[]; asked?: Reading; stopDrag?: () => void }>({ ink: [] }).current
  now.ink = props.composition

  function show(next?: Reading): void {
    now.asked = next
    setReading(next)
  }

  async function read(box: Box): Promise<void> {
    const asked = { strokes: strokesWithin(now.ink, box), isMath: PenState.penMode === PEN_MODE.MATH_RECOGNITION }
    if (asked.strokes.length === 0) return
    show(asked)
    const text = await recognizeText(withErasers(asked.strokes, now.ink), asked.isMath)
    // The request object itself is the ticket. A new box, Cancel or unmounting puts something else
    // in its place, and the late answer is dropped without a label or a notice.
    if (now.asked !== asked) return
    show(text ? { ...asked, text } : undefined)
    const failure = asked.isMath ? lang.card.components.text.badMaths : lang.core.cardComponent.recognitionFailed
    if (!text) showNotice({ type: 'warning', text: failure })
  }

  useSurfacePresses(surface, (press) => {
    // While one box is being dragged, a second press is ignored; onEnd clears this mark for the
    // next.
    if (now.stopDrag) return
    const start = getRelativePoint(press.pointer)
    const boxTo = (place: PointerPlace) => boxAround([start, getRelativePoint(place)])
    flushPendingChanges()
    show(undefined)
    now.stopDrag = followDrag(press, {
      onMove: (place) => setMarquee(boxTo(place)),
      onDrop: (place) => read(boxTo(place)),
      onEnd() {
        now.stopDrag = undefined
        setMarquee(undefined)
      },
    })
  })

  // The ref's object stays the same between renders, so this cleanup waits for unmounting. It ends
  // a running drag and makes a pending answer stale.
  useEffect(
    () => () => {
      now.stopDrag?.()
      now.asked = undefined
    },
    [now],
  )

  function accept({ strokes, text = '', isMath }: Reading): void {
    show(undefined)
    // While the label stood, strokes may have been removed or replaced by new objects, so they are
    // looked up by id in the current ink. If none is left, nothing is converted.
    const remaining = now.ink.filter(({ id }) => strokes.some((stroke) => stroke.id === id))
    if (remaining.length > 0) onTextDidConvert?.(convertHandwriting(remaining, text, isMath))
  }

  // After the drop the frame fits the strokes that were picked, with the default margin, and no
  // longer the box as it was dragged.
  const picked = reading && getSelectionBox(reading.strokes)
  const box = marquee ?? picked
  const texts = lang.core.cardComponent
  return (
    <>
      <SvgLayer
        ref={surface}
        layer="text-recognition-selection-layer"
        className="ov-stage-surface"
        width={width * scaleFactor}
        height={height * scaleFactor}
      >
        {box && <Marquee box={box} scale={scaleFactor} />}
      </SvgLayer>
      {reading && picked && (
        <div className="ov-recognition-label" role="status" style={placeLabel(picked, width, scaleFactor)}>
          {reading.text === undefined && <span className="p-icon-spinner" />}
          {reading.text && (
            <>
              <span className="ov-recognition-label__text">
                {reading.isMath ? <MathTypesetView math={reading.text} /> : reading.text}
              </span>
              <LabelButton
                kind="primary"
                icon="check"
                label={texts.recognitionAccept}
                onClick={() => accept(reading)}
              />
            </>
          )}
          <LabelButton kind="tertiary" icon="times" label={texts.recognitionCancel} onClick={() => show(undefined)} />
        </div>
      )}
    </>
  )
}

TextRecognitionSelectionLayer.members = [COMPONENT_TYPE.SCRIBBLE] as string[]

function LabelButton({ kind, icon, label, onClick }: { kind: string; icon: string; label: string; onClick(): void }) {
  return (
    <button
      type="button"
      className={`button button-${kind} mod-icon`}
      title={label}
      aria-label={label}
      onClick={onClick}
    >
      <span className={`p-icon-${icon}`} />
    </button>
  )
}

/** It grows towards the side of the card that has more room. */
function placeLabel(box: Box, cardWidth: number, scale: number) {
  // At scale 1, a box whose top is at 85 puts the label at 9, above it. A top at 50 would give
  // -26, so the label goes 8 pixels below the box instead.
  const above = box.top * scale - LABEL_ROOM
  const top = above >= 0 ? above : (box.top + box.height) * scale + 8
  // A box in the left half anchors the label by its left edge, others by their right edge, and
  // both are kept within the card. On a card 1000 wide, a box from 700 to 1100 has its middle at
  // 900, so the label ends at 1000.
  if (box.left + box.width / 2 <= cardWidth / 2) return { top, left: Math.max(0, box.left) * scale }
  return { top, left: Math.min(cardWidth, box.left + box.width) * scale, transform: 'translateX(-100%)' }
}
