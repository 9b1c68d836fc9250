import { lang } from '#foundation/locale/lang.ts'
import { radianModulo } from '#foundation/utils/geometry.ts'
import type { Transform } from '../../geometry/Transform.ts'
import { HANDLES, type Handle, type HandleName, resizeBy } from '../moves/resize.ts'
import {
  ANCHOR_TYPES,
  type AnchorProps,
  FINGER,
  HANDLE_SIZE,
  HIT_SIZE,
  handleAt,
  InteractionAnchor,
} from './InteractionAnchor.tsx'

export interface ResizeAnchorsProps extends AnchorProps {
  transform: Transform
  canScaleX?: boolean
  canScaleY?: boolean
  /** How far the box is turned, which the cursors follow. */
  rangle?: number
  /** A text begins near its edge: a finger there moves it, so its handles reach less far inwards. */
  isText?: boolean
  /** Makes each handle's move function. */
  moveBy?: typeof resizeBy
}

const CURSORS = ['ew-resize', 'nwse-resize', 'ns-resize', 'nesw-resize']

/** The handles in the middle of a box's sides, and at its corners where it may grow both ways. */
export function ResizeAnchors(props: ResizeAnchorsProps) {
  const { canScaleX = true, canScaleY = true, rangle = 0, isText, ...others } = props
  const { moveBy = resizeBy, role = 'resize-anchor', ...anchor } = others
  const { hspan, vspan } = anchor.transform
  const reach = isText ? HANDLE_SIZE : HIT_SIZE / 2
  const nameByKeys: HandleName = canScaleX ? (canScaleY ? 'BR' : 'RC') : 'BC'
  return (Object.entries(HANDLES) as [HandleName, Handle][]).map(([name, handle]) => {
    const [across, down] = handle
    if ((across !== 0.5 && !canScaleX) || (down !== 0.5 && !canScaleY)) return null
    const direction = radianModulo(Math.atan2(down - 0.5, across - 0.5) + rangle)
    return (
      <InteractionAnchor
        key={name}
        type={ANCHOR_TYPES.SQUARE}
        role={`${role}-${name}`}
        label={name === nameByKeys ? lang.cardTools.actions.resize : undefined}
        cursor={CURSORS[Math.round(direction / (Math.PI / 4)) % CURSORS.length]}
        intraregion={handleAt(across, down)}
        hit={{ ...FINGER, left: hitStart(across, hspan, reach), top: hitStart(down, vspan, reach) }}
        onInteractionMove={moveBy(handle)}
        {...anchor}
      />
    )
  })
}

/** On a small box a handle is hit from the outside, so that its middle is left for moving it. */
function hitStart(place: number, span: number, reach: number): number {
  const inward = Math.min(reach, span / 4)
  if (place === 0.5) return -HIT_SIZE / 2
  return place === 0 ? inward - HIT_SIZE : -inward
}
