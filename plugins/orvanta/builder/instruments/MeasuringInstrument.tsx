import './instruments.css'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { THUMB_MODES } from '#lesson/stage/card/modes.ts'
import { SvgLayer } from '#lesson/stage/card/SvgLayer.tsx'
import { useSurfacePresses } from '#lesson/stage/controls/useSurfacePresses.ts'
import { Transform } from '#lesson/stage/geometry/Transform.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { centerOf, type InstrumentAction, isButton, isEdge, reachOf } from './findAction.ts'
import type { Properties } from './InstrumentActionBase.ts'
import { InstrumentActionOverlay } from './InstrumentActionOverlay.tsx'
import { type Held, InstrumentHands } from './InstrumentHands.ts'
import type { ToolDefaults } from './toolDefaults.ts'

/** Pixels of a thumbnail's width, below which the numbers on its instruments can only be read where it is enlarged. */
const LEGIBLE_FROM = 400
/** On a card. Nobody measures with more. */
const MOST_NUMBERED = 3

export interface DrawingProps {
  w: number
  h: number
  /** A board shows the drawings of a whole hall, and numbers are most of the work. */
  isNumbered: boolean
  properties: Properties
}

export interface Instrument {
  name(): string
  defaults: ToolDefaults
  actions: readonly InstrumentAction[]
  /** In the instrument's own box. */
  Drawing(props: DrawingProps): ReactNode
  /** The path inside which it takes presses. Its edges and buttons reach further by themselves. */
  outline(props: DrawingProps): string
  /** What it shows over itself while it is turned. */
  renderTurn?(T: Transform): ReactNode
}

/** An instrument on a card: drawn for its size, and worked by mouse, fingers and the board's pens. */
export function MeasuringInstrument({ instrument, ...view }: InstrumentProps & { instrument: Instrument }) {
  const { model, editable, scaleFactor } = view
  const { actions, Drawing } = instrument
  const properties = { ...instrument.defaults.properties, ...model.blob.properties }
  const [held, setHeld] = useState<Held>()
  const [hands] = useState(() => new InstrumentHands({ ...view, actions, properties }, setHeld))
  hands.props = { ...view, actions, properties }
  useEffect(() => () => hands.close(), [hands])

  const sheet = useRef<HTMLFieldSetElement>(null)
  useSurfacePresses(sheet, (press) => {
    // Fingers that come down together are each told with all the others.
    if (!editable || ('target' in press.pointer && press.pointer.target !== press.event.target)) return
    const card = sheet.current!.getBoundingClientRect()
    const scale = card.width / view.width || scaleFactor
    hands.press(press, ({ clientX, clientY }) => ({
      x: (clientX - card.left) / scale,
      y: (clientY - card.top) / scale,
    }))
  })

  const T = held?.T ?? Transform.fromFundaraStyles(model.styles)
  const isSmall = THUMB_MODES.has(view.mode) && view.width * scaleFactor < LEGIBLE_FROM
  const isNumbered = !isSmall || !hasMoreInstruments(view.cardModel, MOST_NUMBERED)
  const drawing = { w: T.w, h: T.h, properties, isNumbered }
  const edge = actions.find(isEdge)
  return (
    <fieldset
      ref={sheet}
      className="ov-instrument"
      aria-label={instrument.name()}
      data-component-id={model.id}
      style={{ width: view.width, height: view.height }}
    >
      <SvgLayer width={1} height={1} aria-hidden="true">
        <g transform={T.svgTransform}>
          <Drawing {...drawing} />
          {editable && (
            <g className="ov-instrument__grips">
              <path d={instrument.outline(drawing)} strokeWidth={edge ? 2 * reachOf(edge, T, scaleFactor) : 0} />
              {actions.map((action) => {
                if (isEdge(action) || action.radius < 1) return null
                const { x, y } = centerOf(action, T)
                return <circle key={action.action} cx={x} cy={y} r={reachOf(action, T, scaleFactor)} />
              })}
            </g>
          )}
        </g>
      </SvgLayer>
      {editable && (
        <InstrumentActionOverlay {...{ T, properties, hands }} actions={actions.filter(isButton)}>
          {held?.action === 'rotate' && instrument.renderTurn?.(T)}
        </InstrumentActionOverlay>
      )}
    </fieldset>
  )
}

function hasMoreInstruments(card: Card | undefined, most: number): boolean {
  let count = 0
  return Boolean(card?.components.some(({ type }) => type === COMPONENT_TYPE.TOOL && ++count > most))
}
