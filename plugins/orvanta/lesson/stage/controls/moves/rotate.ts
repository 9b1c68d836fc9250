import { radianModulo } from '#foundation/utils/geometry.ts'
import type { Component } from '../../../model/Component.ts'
import type { Point } from '../../geometry/Point.ts'
import { transformOf } from '../../geometry/ShapePaths.ts'
import { freedomsOf, restrictorsOf } from '../cardInteractions.ts'
import type { InteractionContext } from '../interaction.ts'

const QUARTER_TURN = Math.PI / 2
/** Nearer than this to a quarter turn, in radians, the builder snaps to it. */
const SNAP_ANGLE = 0.1
/** A longer step in one move is taken for the pointer going round the other way. */
const LONGEST_STEP = Math.PI / 4

/** Turns components about their origins as the pointer goes round them, and notes the angle in their blobs. */
export function rotate(context: InteractionContext): Component[] {
  const { inBuilder, selectedComponents, startPointInCardSpace: start, currentPointInCardSpace: current } = context
  for (const component of selectedComponents) {
    if (!freedomsOf(component, inBuilder).rotate) continue
    const transform = transformOf(component)
    const { center } = transform
    const directionOf = ({ x, y }: Point) => Math.atan2(y - center.y, x - center.x)
    const wanted = transform.rangle + directionOf(current) - directionOf(start)
    const angle = inBuilder ? snapped(radianModulo(wanted)) : restricted(component, wanted, transform.rangle)
    component.blob.currentAngle = angle
    transform.rangle = radianModulo(angle)
    component.styles.transform = transform.cssStyles.transform
  }
  return selectedComponents
}

export function completeRotation({ movingComponents }: { movingComponents: Component[] }): Component[] {
  for (const { blob } of movingComponents) {
    delete blob.lastAngle
    delete blob.currentAngle
  }
  return movingComponents
}

function snapped(angle: number): number {
  const quarter = Math.round(angle / QUARTER_TURN) * QUARTER_TURN
  return Math.abs(angle - quarter) < SNAP_ANGLE ? quarter : angle
}

/** Goes on from the angle reached by the pointer's last step, unless that is in a forbidden direction. */
function restricted(component: Component, wanted: number, atPress: number): number {
  const { lastAngle = atPress, currentAngle = atPress } = component.blob
  component.blob.lastAngle = wanted
  const step = radianModulo(wanted - lastAngle + Math.PI) - Math.PI
  const { rotateClockwise, rotateCounterClockwise } = restrictorsOf(component)
  const isRefused =
    (rotateClockwise && (step < 0 || step > LONGEST_STEP)) ||
    (rotateCounterClockwise && (step > 0 || step < -LONGEST_STEP))
  return isRefused ? currentAngle : currentAngle + step
}
