/*
 * Draws a grid over a card and writes the pointer's rounded card coordinates near the top right
 * corner. The viewBox is in card units while the element is scaled, so the lines keep to the card
 * at any zoom.
 */
import { type ReactNode, useEffect, useState } from 'react'
import type { Card } from '../../model/Lesson.ts'
import { SvgLayer } from '../card/SvgLayer.tsx'
import type { LayerProps } from '../card/ViewProps.ts'

const GRID = 100
const FAINT = 'rgba(0,0,0,0.1)'

/** A grid and the pointer's place, in card units. */
export function DebugLayer({ model, width, height, scaleFactor, getRelativePoint }: LayerProps) {
  const [{ x, y }, setPointer] = useState({ x: 0, y: 0 })
  // Listens on the document because the layer itself takes no pointer events. A new
  // getRelativePoint replaces the listener.
  useEffect(() => {
    const follow = (event: MouseEvent) => setPointer(getRelativePoint(event))
    document.addEventListener('mousemove', follow)
    return () => document.removeEventListener('mousemove', follow)
  }, [getRelativePoint])
  // A length of 250 gives lines at 0, 100 and 200; one of 200 gives 0 and 100, without a line on
  // the far edge.
  const steps = (length: number) => Array.from({ length: Math.ceil(length / GRID) }, (_, index) => index * GRID)
  return (
    <SvgLayer
      layer="debug-layer"
      width={width * scaleFactor}
      height={height * scaleFactor}
      viewBox={`0 0 ${width} ${height}`}
      pointerEvents="none"
    >
      {steps(width).map((at) => (
        <line key={at} x1={at} x2={at} y1={0} y2={height} stroke={FAINT} />
      ))}
      {steps(height).map((at) => (
        <line key={at} x1={0} x2={width} y1={at} y2={at} stroke={FAINT} />
      ))}
      {DebugLayer.decompose(model)}
      <text x={width - 50} y={10} fontFamily="Verdana" fontSize="10px" color={FAINT}>
        {Math.round(x)},{Math.round(y)}
      </text>
    </SvgLayer>
  )
}

DebugLayer.members = [] as string[]

/** The place for further drawings of a card while a fault is looked for. */
DebugLayer.decompose = (_card?: Card): ReactNode[] => []
