/*
 * Draws a half or full protractor and supplies its actions. The dial is made at one fixed size and
 * scaled to the box, whose middle is the centre for drawing, turning and resizing alike. Two
 * stored properties steer it: `protractorType` decides the dial's shape, its numbering and how far
 * round a stroke may go, and `drawFullArc` adds the straight lines to the centre.
 */
import { memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { polarToCartesian, toRad } from '#foundation/utils/geometry.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { button, type InstrumentAction } from './findAction.ts'
import {
  InstrumentActionBase as base,
  type Handler,
  lineAngle,
  type Properties,
  pointOf,
  resizeFrom,
  toggle,
} from './InstrumentActionBase.ts'
import { type DrawingProps, type Instrument, MeasuringInstrument } from './MeasuringInstrument.tsx'
import { TOOL_DEFAULTS } from './toolDefaults.ts'

const isFull = ({ protractorType }: Properties) => protractorType === 'full'

/** Draws on the rim; with `drawFullArc` also from the centre to where the stroke begins and ends. */
const annotate: Handler = (pointer, { T, properties }, phase) => {
  const [center, radius] = [pointOf(T, [0.5, 0.5]), T.w / 2]
  const direction = lineAngle(center, pointer)
  const rangle = isFull(properties) ? direction : holdOnArc(direction, T.rangle)
  // A stroke with `drawFullArc` is a line on 'down', an arc on each 'move' and a line again on
  // 'up', which closes the sector. The lines are given as points, the arc by its angle.
  if (!properties.drawFullArc || phase === 'move') return { point: { arc: true, center, radius, rangle } }
  const [x, y] = polarToCartesian(center.x, center.y, radius, rangle)
  return { point: { arc: true, points: [center, { x, y }] } }
}

/** Below the baseline it is the nearer end, a hair inside, so that the way from one end to the other is over the top. */
function holdOnArc(direction: number, turn: number): number {
  if (Math.sin(direction - turn) <= 0) return direction
  // On an unturned half, a pointer below right gives -0.01 and one below left about -3.13. Both
  // ends are then negative and a little less than half a turn apart, with the top (-π/2) between
  // them.
  const end = Math.cos(direction - turn) >= 0 ? turn - 0.01 : turn + Math.PI + 0.01
  return Math.atan2(Math.sin(end), Math.cos(end))
}

/**
 * The buttons all sit above the middle of the box, so they stay on the body when it is a half. A
 * resizing drag of 10 right and 10 up, along the box's own axes, adds 30 to the width, and the
 * height follows in proportion. `move` and `annotate`, with radii below 1, get no grip circle of
 * their own, so the outline has to cover them.
 */
export const ACTIONS: InstrumentAction[] = [
  { ...button('toggleDrawArc', [0.2, 0.4], toggle('drawFullArc')), isOn: ({ drawFullArc }) => Boolean(drawFullArc) },
  {
    ...button(
      'toggleFullProtractor',
      [0.4, 0.4],
      toggle('protractorType', (type) => (type === 'full' ? 'half' : 'full')),
    ),
    isOn: isFull,
  },
  button(
    'resize',
    [0.6, 0.4],
    resizeFrom({ pivot: [0.5, 0.5], growth: [1.5, -1.5], smallest: 100, uniformScale: true }),
  ),
  button('rotate', [0.8, 0.4], base.rotate),
  button('remove', [0.5, 0.4], base.remove),
  { action: 'move', radius: 0.4, center: [0.5, 0.5], handler: base.move },
  { action: 'annotate', radius: 0.6, center: [0.5, 0.5], handler: annotate },
]

/** A disc around the path's last point, or its upper half with a lip below the baseline. */
function disc(r: number, isWhole: boolean, lip = 0): string {
  // The leading `m` is relative, so the disc lands around a point set before it, or around the
  // origin when the path starts here.
  return `m${-r} 0a${r} ${r} 0 0 1 ${2 * r} 0${isWhole ? `a${r} ${r} 0 0 1 ${-2 * r} 0` : `v${lip}h${-2 * r}`}z`
}

/** A protractor of any size is this one, larger or smaller. */
const R = 160

/** The numbers at the ends of a half stand above its baseline. */
const ENDS: Record<number, string> = { 0: 'mod-first', 180: 'mod-last' }

/**
 * Its props are two booleans, so turning or resizing the protractor does not render its hundreds
 * of marks again.
 */
const Dial = memo(function Dial({ isWhole, isNumbered }: { isWhole: boolean; isNumbered: boolean }) {
  // A full circle stops at 359, as 360 would repeat 0; a half needs both 0 and 180.
  const degrees = Array.from({ length: isWhole ? 360 : 181 }, (_, degree) => degree)
  const tens = degrees.filter((degree) => degree % 10 === 0)
  // The angle is negated because y points down: 90 comes out at the top.
  const at = (degree: number, r: number) =>
    polarToCartesian(0, 0, r, -toRad(degree))
      .map((n) => n.toFixed(2))
      .join(' ')
  const ray = (degree: number, from: number, to: number) => `M${at(degree, from)}L${at(degree, to)}`
  const marks = degrees.map((degree) => ray(degree, R, R - (degree % 10 === 0 ? 12 : degree % 5 === 0 ? 9 : 5)))
  // The outer row counts the other way: where the inner one reads 30, it reads 150 on a half and
  // 330 on a full circle. The remainder turns 360 into 0.
  const backwards = (degree: number) => (isWhole ? (360 - degree) % 360 : 180 - degree)
  return (
    <>
      <path className="ov-instrument__body" d={disc(R, isWhole)} />
      <g className="ov-instrument__scale mod-dial">
        <path className="mod-faint" d={tens.map((degree) => ray(degree, 56, R - 40)).join('')} />
        <path d={`${marks.join('')}M-14 0H14M0 -14V${isWhole ? 14 : 0}`} />
        <circle r={3} />
        {isNumbered &&
          tens.map((degree) => (
            <g key={degree} className={isWhole ? undefined : ENDS[degree]} transform={`rotate(${90 - degree})`}>
              <text y={22 - R}>{backwards(degree)}</text>
              <text y={35 - R} className="mod-inner">
                {degree}
              </text>
            </g>
          ))}
      </g>
    </>
  )
})

function Drawing({ w, h, properties, isNumbered }: DrawingProps) {
  return (
    <g transform={`translate(${w / 2} ${h / 2}) scale(${w / (2 * R)})`}>
      <Dial isWhole={isFull(properties)} isNumbered={isNumbered} />
    </g>
  )
}

const PROTRACTOR: Instrument = {
  name: () => lang.tools.protractor.name,
  defaults: TOOL_DEFAULTS.Protractor,
  actions: ACTIONS,
  Drawing,
  // Reaches past the rim, so that strokes can begin just outside it: at w 320 the rim is at 160
  // and this at 192.
  outline: ({ w, h, properties }) => `M${w / 2} ${h / 2}${disc(0.6 * w, isFull(properties), 12)}`,
}

export default function Protractor(props: InstrumentProps) {
  return <MeasuringInstrument {...props} instrument={PROTRACTOR} />
}
