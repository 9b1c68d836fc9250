import './controls.css'
import { useEffect, useRef, useState } from 'react'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { NewComponent } from '../../model/Component.ts'
import { SvgLayer } from '../card/SvgLayer.tsx'
import { boxAround, type Point } from '../geometry/Point.ts'
import { ShapePaths } from '../geometry/ShapePaths.ts'
import { ALL_SHAPE_TYPES } from '../geometry/shapeTypes.ts'
import { ANCHOR_COLOR, HIT_SIZE } from './anchors/InteractionAnchor.tsx'
import type { StageInteractionProps } from './StageInteraction.ts'
import { useSurfacePresses } from './useSurfacePresses.ts'

export interface PolylineCreationLayerProps extends Pick<StageInteractionProps, 'scaleFactor' | 'getRelativePoint'> {
  width: number
  height: number
  /** With the new shape, or with nothing when it was dropped. */
  onFinishPolyline(polyline?: NewComponent): unknown
}

/** A second press this near to the last point, in pixels, is a double click, however slow the hand at the board. */
const SAME_POINT = 10

/** Builds a polyline press by press. A double click ends it, a press on its first point closes it, Escape drops it. */
export function PolylineCreationLayer(props: PolylineCreationLayerProps) {
  const { width, height, scaleFactor, getRelativePoint, onFinishPolyline } = props
  const [points, setPoints] = useState<Point[]>([])
  const [hovered, setHovered] = useState<Point>()
  const surface = useRef<SVGSVGElement>(null)

  function finish(polyline?: NewComponent): void {
    setPoints([])
    onFinishPolyline(polyline)
  }

  useSurfacePresses(surface, ({ pointer }) => {
    const point = getRelativePoint(pointer)
    const isAt = (other: Point | undefined, within: number) =>
      other && Math.hypot(other.x - point.x, other.y - point.y) * scaleFactor < within
    if (isAt(points.at(-1), SAME_POINT)) {
      if (points.length > 1) finish(polylineOf(points, false))
    } else if (points.length > 2 && isAt(points[0], HIT_SIZE / 2)) finish(polylineOf(points, true))
    else setPoints([...points, point])
  })

  useEffect(() => {
    const handleKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && finish()
    document.addEventListener('keydown', handleKeyDown)
    return () => document.removeEventListener('keydown', handleKeyDown)
  })

  const shown = [...points, ...(hovered && points.length > 0 ? [hovered] : [])]
  return (
    <SvgLayer
      ref={surface}
      layer="polyline-creation-layer"
      className="ov-stage-surface"
      width={width * scaleFactor}
      height={height * scaleFactor}
      onMouseMove={(event) => setHovered(getRelativePoint(event))}
      onMouseLeave={() => setHovered(undefined)}
    >
      <g pointerEvents="none" stroke={ANCHOR_COLOR} strokeWidth={2}>
        <polyline points={shown.map(({ x, y }) => `${x * scaleFactor},${y * scaleFactor}`).join(' ')} fill="none" />
        {points.map(({ x, y }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: points are only ever added
          <circle key={index} cx={x * scaleFactor} cy={y * scaleFactor} r={index === 0 ? 8 : 4} fill="#fff" />
        ))}
      </g>
    </SvgLayer>
  )
}

/** It looks like the last shape that was styled; an open one has no inside. */
function polylineOf(points: Point[], polylineClosed: boolean): NewComponent {
  const last = LessonToolStore
  const shape = ShapePaths.createShapeComponentModel(ALL_SHAPE_TYPES.POLYLINE, {
    ...boxAround(points),
    points,
    polylineClosed,
    fill: polylineClosed ? last.lastShapeComponentFill : 'transparent',
    fillOpacity: last.lastShapeComponentFillOpacity / 100,
    stroke: last.lastShapeComponentBorder,
    strokeWidth: last.lastShapeComponentBorderWidth,
    strokeOpacity: last.lastShapeComponentBorderOpacity / 100,
    strokeDashArray: last.lastShapeComponentBorderStyle,
    baseOpacity: last.lastShapeComponentOpacity / 100,
  })
  return { ...shape, _focusOnCreate: true }
}
