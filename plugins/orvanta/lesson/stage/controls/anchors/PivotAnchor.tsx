/*
 * Draws the round handle that sets a component's pivot, using movePivot for the drag.
 */
import type { Transform } from '../../geometry/Transform.ts'
import { movePivot } from '../moves/movePivot.ts'
import { type AnchorProps, FINGER, handleAt, InteractionAnchor } from './InteractionAnchor.tsx'

/** The point that a component turns about. */
export function PivotAnchor(props: AnchorProps & { transform: Transform }) {
  // These are fractions of the region: 0.5 across a span of 200 puts the middle 100 pixels in.
  const { ox, oy } = props.transform
  return (
    <InteractionAnchor
      role="pivot-anchor"
      fill="#5E8745"
      strokeWidth={3}
      cursor="crosshair"
      intraregion={handleAt(ox, oy, 0, 0, 16)}
      hit={FINGER}
      onInteractionMove={movePivot}
      {...props}
    />
  )
}
