/*
 * Draws a dashed frame and a name tag over a component that a co-editor holds, fitting the tag to
 * the measured text.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { controlBox } from './frames.ts'
import type { ControlProps } from './interaction.ts'

/** The dashed frame of a component that a co-editor has selected, with that one's name. What lies on it stays in reach. */
export function SelectedByUserControl({ model, scaleFactor, selectedByUser, clickThrough }: ControlProps) {
  const box = controlBox('SelectedByUserControl', model, scaleFactor)
  const user = selectedByUser?.[model.id]
  const name = formatUserFullname(user)
  const label = useRef<SVGTextElement>(null)
  const [nameWidth, setNameWidth] = useState<number>()
  // Measured before the browser paints, and again only when the name changes. A width of 50 gives
  // a tag of 56; without a measurement the tag takes the component's width plus 6.
  useLayoutEffect(() => setNameWidth(name ? label.current?.getBBox?.().width : undefined), [name])
  // This return has to stay below the hooks, which React needs in the same order at every render.
  if (!user) return null
  return (
    <g
      transform={box.svgTransformWithoutScale}
      data-anchor-role="selection-by-user"
      style={{ cursor: 'not-allowed', pointerEvents: clickThrough ? 'none' : 'auto' }}
    >
      <rect width={box.w} height={box.h} fill="transparent" stroke="#999" strokeWidth={2} strokeDasharray="10 10" />
      <rect y={-26} width={(nameWidth || box.w) + 6} height={21} fill="#AAA" stroke="#AAA" strokeWidth={2} />
      <text ref={label} x={3} y={-10} fontFamily="Open Sans, sans-serif" fontSize={15} fill="#FFF">
        {name}
      </text>
    </g>
  )
}
