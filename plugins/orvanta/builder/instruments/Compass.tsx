/*
 * Draws a pair of compasses and supplies the actions that `MeasuringInstrument` works it with. The
 * box itself is the geometry: the needle stands in its bottom left corner and the pencil in its
 * bottom right, so the width is the radius. Drawing, turning and resizing all hold the needle's
 * corner still, so they leave the centre of the arcs where it was.
 */
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { lang } from '#foundation/locale/lang.ts'
import { type Pair, toDeg } from '#foundation/utils/geometry.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { button, type InstrumentAction } from './findAction.ts'
import {
  InstrumentActionBase as base,
  type Handler,
  lineAngle,
  pointOf,
  resizeFrom,
  rotateAround,
  turnedTo,
} from './InstrumentActionBase.ts'
import { type DrawingProps, type Instrument, MeasuringInstrument } from './MeasuringInstrument.tsx'
import { CENTIMETRE } from './Scale.tsx'
import { TOOL_DEFAULTS } from './toolDefaults.ts'

const NEEDLE: Pair = [0, 1]

/** The pencil points at the pointer, and draws where it stands. */
const annotate: Handler = (pointer, { T }) => {
  // Turning about the needle does not shift this point, so `center` stays the same for a whole
  // stroke while `T` turns with the pointer.
  const center = pointOf(T, NEEDLE)
  const rangle = lineAngle(center, pointer)
  return { T: turnedTo(T, rangle, NEEDLE), point: { arc: true, center, radius: T.w, rangle } }
}

/**
 * Resizing counts only the drag along the instrument: 30 pixels that way take a radius of 300 to
 * 330.
 */
export const ACTIONS: InstrumentAction[] = [
  { action: 'annotate', radius: 18, center: [1, 1], handler: annotate },
  button('rotate', [0.5, 0.7], rotateAround(NEEDLE)),
  button('resize', [0.8, 0.1], resizeFrom({ pivot: NEEDLE, growth: [1, 0], smallest: 100 })),
  button('remove', [0.2, 0.1], base.remove),
]

/** How far the hinge lies below the top. */
const HINGE = 36

function Drawing({ w, h }: DrawingProps) {
  // Both legs run from a foot to the hinge. With w 300 and h 236 that is 150 across and 200 up:
  // 250 long, leaning about 37° from upright.
  const length = Math.hypot(w / 2, h - HINGE)
  const spread = toDeg(Math.atan2(w / 2, h - HINGE))
  // Each leg is drawn upwards from its tip.
  const leg = (end: number) => <path className="ov-compass__metal" d={`M-3 ${-end}h6L7 ${-length}H-7z`} />
  return (
    <>
      <path className="ov-compass__radius" d={`M0 ${h}H${w}`} />
      <g transform={`translate(0 ${h}) rotate(${spread})`}>
        <path className="ov-compass__dark" d="M0 0l-1.8-26h3.6z" />
        {leg(24)}
      </g>
      <g transform={`translate(${w} ${h}) rotate(${-spread})`}>
        {leg(60)}
        <path className="ov-compass__wood" d="M0 0l-6-18h12z" />
        <path className="ov-compass__dark" d="M0 0l-2.2-6.5h4.4z" />
        <path className="ov-compass__pencil" d="M-6-18v-48h12v48z" />
        <rect className="ov-compass__dark" x={-8} y={-58} width={16} height={10} rx={2} />
      </g>
      <rect className="ov-compass__dark" x={w / 2 - 4} width={8} height={HINGE} rx={3} />
      <circle className="ov-compass__hinge" cx={w / 2} cy={HINGE} r={11} />
      <text className="ov-compass__label" x={w / 2} y={h} dy={-5}>
        {formatNumber(w / CENTIMETRE, 2)}cm
      </text>
    </>
  )
}

const COMPASS: Instrument = {
  name: () => lang.tools.compass.name,
  defaults: TOOL_DEFAULTS.Compass,
  actions: ACTIONS,
  Drawing,
  // A neck 32 wide down to the hinge, then a skirt that ends 12 pixels outside either foot.
  outline: ({ w, h }) => `M${w / 2 - 16} 0h32v${HINGE}L${w + 12} ${h}H-12L${w / 2 - 16} ${HINGE}z`,
}

export default function Compass(props: InstrumentProps) {
  return <MeasuringInstrument {...props} instrument={COMPASS} />
}
