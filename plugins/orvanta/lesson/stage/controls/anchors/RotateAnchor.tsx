/*
 * Draws the turning handle on a stalk from the middle of the box's top edge, and separately the
 * current angle as text. The drag itself runs through rotate and ends with completeRotation.
 */
import { radianModulo, toDeg } from '#foundation/utils/geometry.ts'
import type { Component } from '../../../model/Component.ts'
import { Transform } from '../../geometry/Transform.ts'
import { completeRotation, rotate } from '../moves/rotate.ts'
import { ANCHOR_COLOR, type AnchorProps, FINGER, handleAt, InteractionAnchor } from './InteractionAnchor.tsx'

export interface RotateAnchorProps extends AnchorProps {
  /**
   * Measured from the top edge, with negative values above the box; line and handle both use it,
   * so they stay joined.
   */
  handleDistance?: number
  boundaryColor?: string
}

/** It reaches further up than down, where the top resize handle is. */
const HIT = { ...FINGER, top: -30 }

export function RotateAnchor({ handleDistance = -30, boundaryColor = ANCHOR_COLOR, ...props }: RotateAnchorProps) {
  const middle = (props.transform ?? new Transform()).hspan / 2
  return (
    <>
      <line
        x1={middle}
        x2={middle}
        y1={0}
        y2={handleDistance}
        stroke={boundaryColor}
        className={props.hidden ? 'hidden' : undefined}
        pointerEvents="none"
      />
      <InteractionAnchor
        role="rotate-anchor"
        fill="#5E8745"
        cursor="grab"
        intraregion={handleAt(0.5, 0, 0, handleDistance)}
        hit={HIT}
        onInteractionMove={rotate}
        onInteractionComplete={completeRotation}
        {...props}
      />
    </>
  )
}

/** The angle in the middle of a turning box, upright itself. */
RotateAnchor.renderCurrentAngle = ({ w, h }: Transform, component: Component) => {
  // Turning the text back by the same angle about the box's centre cancels the box's own turn.
  // After rounding, 359.6 becomes 360, which the remainder shows as 0.
  const degrees = toDeg(radianModulo(component.blob.currentAngle ?? 0))
  return (
    <text className="ov-stage-angle" x={w / 2} y={h / 2 + 10} transform={`rotate(${-degrees} ${w / 2} ${h / 2})`}>
      {Math.round(degrees) % 360}°
    </text>
  )
}
