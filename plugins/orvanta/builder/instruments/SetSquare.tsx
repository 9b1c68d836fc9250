/*
 * Draws a right-angled triangle and tells the shared instrument code what a press on it does.
 * `SetSquare` only passes its props on, together with one object that holds the drawing, the
 * outline, the actions and the defaults. Resizing and turning both pivot on the fractions 0 across
 * and 1 down, the bottom left, which is also where both scales start, so the right angle stays in
 * place on the card.
 */
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { button, edge, type InstrumentAction } from './findAction.ts'
import { InstrumentActionBase as base, resizeFrom, rotateAround } from './InstrumentActionBase.ts'
import { type DrawingProps, type Instrument, MeasuringInstrument } from './MeasuringInstrument.tsx'
import { Scale } from './Scale.tsx'
import { TOOL_DEFAULTS } from './toolDefaults.ts'

export const ACTIONS: InstrumentAction[] = [
  edge('annotateHyp', 'tl', 'br'),
  edge('annotateLeft', 'tl', 'bl'),
  edge('annotateBot', 'bl', 'br'),
  button('resize', [0.4, 0.5], resizeFrom({ pivot: [0, 1], growth: [1, -1], smallest: 100, uniformScale: true })),
  button('rotate', [0.7, 0.8], rotateAround([0, 1])),
  button('remove', [0.2, 0.3], base.remove),
]

/**
 * Down the left side, along the bottom and back up the slanted side: w 300 and h 200 give `M0
 * 0V200H300z`.
 */
const outline = ({ w, h }: DrawingProps) => `M0 0V${h}H${w}z`

/** Both scales begin in the right angle. */
function Drawing(props: DrawingProps) {
  const { w, h, isNumbered } = props
  // The clip path is looked up by id in the whole page, so two set squares must not share one.
  const clip = useId()
  return (
    <>
      <path className="ov-instrument__body" d={outline(props)} />
      <clipPath id={clip}>
        <path d={outline(props)} />
      </clipPath>
      <g clipPath={`url(#${clip})`}>
        <Scale
          kind="metric"
          length={w}
          numberedLength={isNumbered ? w - 38 : 0}
          isStanding
          transform={`translate(0 ${h})`}
        />
        <Scale
          kind="standard"
          length={h}
          numberedLength={isNumbered ? h - 38 : 0}
          transform={`translate(0 ${h}) rotate(-90)`}
        />
      </g>
    </>
  )
}

const SET_SQUARE: Instrument = {
  name: () => lang.tools.setSquare.name,
  defaults: TOOL_DEFAULTS.SetSquare,
  actions: ACTIONS,
  Drawing,
  outline,
}

export default function SetSquare(props: InstrumentProps) {
  return <MeasuringInstrument {...props} instrument={SET_SQUARE} />
}
