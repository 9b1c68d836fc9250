import { observer } from 'mobx-react-lite'
import type { Box } from '../geometry/Point.ts'
import type { StageInteraction } from './StageInteraction.ts'

/** The guides that a drag has snapped to, the vertices that it may join, or the rectangle that it selects by. */
export const DragMarksView = observer(function DragMarksView(props: { interaction: StageInteraction; scale: number }) {
  const { scale, interaction } = props
  const { xGuides = [], yGuides = [], joinPoints = [], marquee } = interaction.marks ?? {}
  const guides = [
    ...xGuides.map(({ value, from, to }) => `M${value * scale} ${from * scale}V${to * scale}`),
    ...yGuides.map(({ value, from, to }) => `M${from * scale} ${value * scale}H${to * scale}`),
  ]
  const dots = joinPoints.map(({ x, y }) => `M${x * scale - 4} ${y * scale}a4 4 0 1 0 8 0a4 4 0 1 0 -8 0`)
  return (
    <>
      {/* A web page on the card would keep the moves of a mouse that passes over it. */}
      {interaction.marks && <rect width="100%" height="100%" fill="none" pointerEvents="all" />}
      {guides.length > 0 && <path className="ov-stage-guide" d={guides.join('')} />}
      {dots.length > 0 && <path className="ov-stage-join-point" d={dots.join('')} />}
      {marquee && <Marquee box={marquee} scale={scale} />}
    </>
  )
})

export function Marquee({ box: { left, top, width, height }, scale }: { box: Box; scale: number }) {
  return (
    <rect className="ov-stage-marquee" x={left * scale} y={top * scale} width={width * scale} height={height * scale} />
  )
}
