/*
 * Draws a ruler and supplies its actions. Each of its two scales is shown by its own stored
 * property, centimetres hanging from the top edge and inches standing on the bottom one. Strokes
 * follow either long edge.
 */
import { lang } from '#foundation/locale/lang.ts'
import { toDeg } from '#foundation/utils/geometry.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { button, edge, type InstrumentAction } from './findAction.ts'
import { InstrumentActionBase as base, resizeFrom, toggle } from './InstrumentActionBase.ts'
import { type DrawingProps, type Instrument, MeasuringInstrument } from './MeasuringInstrument.tsx'
import { Scale } from './Scale.tsx'
import { TOOL_DEFAULTS } from './toolDefaults.ts'

/**
 * The left end is the pivot for resizing, so the scales' origin stays where it was laid.
 * `MeasuringInstrument` takes the reach around the whole outline from the first edge listed.
 */
export const ACTIONS: InstrumentAction[] = [
  edge('annotateBot', 'bl', 'br'),
  edge('annotateTop', 'tl', 'tr'),
  button('resize', [0.8, 0.5], resizeFrom({ pivot: [0, 0.5], growth: [1, 0], smallest: 250 })),
  button('rotate', [0.9, 0.5], base.rotate),
  { ...button('toggleMetric', [0.02, 0.3], toggle('showMetric')), isOn: ({ showMetric }) => Boolean(showMetric) },
  {
    ...button('toggleStandard', [0.02, 0.6], toggle('showStandard')),
    isOn: ({ showStandard }) => Boolean(showStandard),
  },
  button('remove', [0.2, 0.5], base.remove),
]

const outline = ({ w, h }: DrawingProps) => `M0 0H${w}V${h}H0z`

function Drawing(props: DrawingProps) {
  const { w, h, properties, isNumbered } = props
  // `undefined` lets `Scale` apply its own default, 6 short of the length: at w 378 the mark for
  // 10 cm is drawn but the last number is 9. With 0 the marks stay and the numbers go.
  const numberedLength = isNumbered ? undefined : 0
  return (
    <>
      <path className="ov-instrument__body" d={outline(props)} />
      {Boolean(properties.showMetric) && <Scale kind="metric" length={w} numberedLength={numberedLength} />}
      {Boolean(properties.showStandard) && (
        <Scale kind="standard" length={w} numberedLength={numberedLength} isStanding transform={`translate(0 ${h})`} />
      )}
    </>
  )
}

const RULER: Instrument = {
  name: () => lang.tools.ruler.name,
  defaults: TOOL_DEFAULTS.Ruler,
  actions: ACTIONS,
  Drawing,
  outline,
  // The overlay turns with the ruler, so the label is turned back by the same angle to stay
  // upright. Rounding comes before the remainder, so 359.6 reads 0 and not 360.
  renderTurn: ({ rangle }) => (
    <output className="ov-instrument__angle" style={{ rotate: `${-rangle}rad` }}>
      {Math.round(toDeg(rangle)) % 360}°
    </output>
  ),
}

export default function Ruler(props: InstrumentProps) {
  return <MeasuringInstrument {...props} instrument={RULER} />
}
