import type { CSSProperties, KeyboardEvent, ReactNode, SVGAttributes } from 'react'
import { stepOf } from '../../../commands/ComponentEditingService.ts'
import type { Box } from '../../geometry/Point.ts'
import { Transform } from '../../geometry/Transform.ts'
import { getKeyCapture } from '../../keyboard/shortcuts.ts'
import { createPointerEvents } from '../createPointerEvents.ts'
import { type AnchorAction, type DragStart, dragStartOf, type OnStep } from '../interaction.ts'

export const ANCHOR_TYPES = { ROUND: 'round', SQUARE: 'square', BORDER: 'border' } as const
export const ANCHOR_COLOR = '#5395FF'
export const HANDLE_SIZE = 12
/** What a finger hits of a handle, however small that is drawn. */
export const HIT_SIZE = 44
/** Around a handle's middle. */
export const FINGER: Box = { left: -HIT_SIZE / 2, top: -HIT_SIZE / 2, width: HIT_SIZE, height: HIT_SIZE }

const BORDER_WIDTH = 8

export interface CustomDrawing {
  props: SVGAttributes<SVGElement>
  style: CSSProperties
  x: number
  y: number
  w: number
  h: number
  customProps: AnchorProps
}

export interface AnchorProps extends AnchorAction {
  type?: (typeof ANCHOR_TYPES)[keyof typeof ANCHOR_TYPES]
  /** The region that the handle is placed in, in the stage's pixels. */
  transform?: Transform
  /** Places a handle of its own size in the region: at its origin's fractions, moved by its x and y. */
  intraregion?: Transform
  /** What takes a finger's presses beside the handle itself, from its middle. */
  hit?: Box
  fill?: string
  stroke?: string
  strokeWidth?: number
  cursor?: string
  pointerEvents?: CSSProperties['pointerEvents']
  hidden?: boolean
  /** Of a border: only its edge takes presses. */
  clickThrough?: boolean
  /** Names a handle that the keyboard comes to, and that `onStep` moves. */
  label?: string
  onStep?: OnStep
  custom?: (drawing: CustomDrawing) => ReactNode
  onDragStart?: (event: Event, dragStart: DragStart) => void
  onDoubleClick?: (event: MouseEvent, anchor: AnchorProps) => void
}

/** One handle of a control. Its press starts a drag, which the interaction layer carries out by its move function. */
export function InteractionAnchor(anchor: AnchorProps) {
  const { type = ANCHOR_TYPES.ROUND, transform = new Transform(), intraregion, hit, custom, role, hidden } = anchor
  const { fill = ANCHOR_COLOR, stroke = '#fff', strokeWidth = 1, cursor = 'pointer', pointerEvents = 'auto' } = anchor
  const { hspan: w, vspan: h } = intraregion ?? transform
  const x = transform.x + (intraregion ? intraregion.x + intraregion.ox * transform.hspan : 0)
  const y = transform.y + (intraregion ? intraregion.y + intraregion.oy * transform.vspan : 0)
  const box = { x: intraregion ? x - w / 2 : x, y: intraregion ? y - h / 2 : y, width: w, height: h }

  const style = { cursor, pointerEvents }
  const handlers: SVGAttributes<SVGElement> = {
    ...createPointerEvents({ onPointerDown: (press) => anchor.onDragStart?.(press.event, dragStartOf(press, anchor)) }),
    onDoubleClick: (event) => anchor.onDoubleClick?.(event.nativeEvent, anchor),
    className: hidden ? 'hidden' : undefined,
  }
  const keys = anchor.label && anchor.onStep && !hidden && keysOf(anchor)
  const props = { ...handlers, ...keys, fill, stroke, strokeWidth, 'data-anchor-role': role ?? 'InteractionAnchor' }

  if (custom) return custom({ props, style, x: box.x, y: box.y, w, h, customProps: anchor })
  if (type === ANCHOR_TYPES.BORDER) {
    const inner = anchor.clickThrough ? { cursor, pointerEvents: 'none' as const } : style
    return (
      <g>
        <rect {...props} {...box} fill="transparent" style={inner} />
        <path {...props} d={borderPath(box)} stroke="none" style={style} />
      </g>
    )
  }
  return (
    <>
      {hit && (
        <rect
          className={handlers.className}
          onTouchStart={handlers.onTouchStart}
          data-for-fingers=""
          x={box.x + w / 2 + hit.left}
          y={box.y + h / 2 + hit.top}
          width={hit.width}
          height={hit.height}
          fill="transparent"
          style={{ pointerEvents }}
        />
      )}
      {type === ANCHOR_TYPES.ROUND ? (
        <circle {...props} cx={x} cy={y} r={w / 2} style={style} />
      ) : (
        <rect {...props} {...box} style={style} />
      )}
    </>
  )
}

function keysOf(anchor: AnchorProps): SVGAttributes<SVGElement> {
  const onKeyDown = (event: KeyboardEvent<SVGElement>) => {
    const step = stepOf(getKeyCapture(event.nativeEvent))
    if (!step) return
    // The stage would move the component itself.
    event.preventDefault()
    anchor.onStep?.(anchor, event.currentTarget, step)
  }
  return { role: 'button', tabIndex: 0, 'aria-label': anchor.label, onKeyDown }
}

InteractionAnchor.types = ANCHOR_TYPES
InteractionAnchor.defaultIntraRegionSize = HANDLE_SIZE

/** A handle of the usual size at fractions of its region, moved by some pixels. */
export function handleAt(ox: number, oy: number, x = 0, y = 0, size = HANDLE_SIZE): Transform {
  return new Transform({ x, y, ox, oy, w: size, h: size })
}

/** The inner rectangle runs the other way round, which leaves it open. */
function borderPath({ x, y, width, height }: { x: number; y: number; width: number; height: number }): string {
  const [w, h] = [Math.max(0, width - 2 * BORDER_WIDTH), Math.max(0, height - 2 * BORDER_WIDTH)]
  return `M${x} ${y}h${width}v${height}h${-width}Z M${x + BORDER_WIDTH} ${y + BORDER_WIDTH}v${h}h${w}v${-h}Z`
}
