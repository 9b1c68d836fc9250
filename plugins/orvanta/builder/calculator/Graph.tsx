/*
 * Draws the plane as SVG from a sheet that reaches past the visible edges. `sheetUnder` picks the
 * sheet for a view and how far to move it, `drawSheet` makes its paths and numbers, and the result
 * is shifted into place. The numbers are placed apart from the lines, so they can stay in sight
 * when their axis doesn't.
 */
import { useMemo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { drawSheet, sheetUnder } from './graphSheet.ts'
import type { GraphView } from './graphView.ts'
import type { Term } from './readLine.ts'
import { PATH_UNITS } from './traceCurve.ts'

export interface GraphProps extends Size {
  view: GraphView
  curves: readonly { curve: Term; color: number }[]
}

/** Axes, grid and curves. */
export function Graph({ view, curves, width, height }: GraphProps) {
  // Sheet middles lie on multiples of 256 pixels. At 25 pixels a unit, a view at x = 5.2 is 130
  // pixels out, so it gets the sheet at 256 and a shift of 126.
  const { sheet, shift } = sheetUnder(view, { width, height })
  const { x, y, span } = sheet
  // Keyed on the sheet's numbers, since `sheetUnder` returns a new object each time. While a pan
  // stays on one sheet and `curves` is the same array, only the shift changes and nothing is
  // traced again.
  const { fine, grid, axes, columns, rows, origin, ...drawn } = useMemo(
    () =>
      drawSheet(
        { x, y, span },
        { width, height },
        curves.map(({ curve }) => curve),
      ),
    [x, y, span, width, height, curves],
  )
  // The numbers of an axis that is out of sight stay at the edge that it has left by.
  const numbersRow = Math.min(height - 6, Math.max(16, origin.y + shift.y + 16))
  const numbersColumn = Math.min(width - 6, origin.x + shift.x - 6)
  // Too little room is left of the axis: with the axis at 30, the numbers start at 36 on its right
  // instead of ending at 24.
  const isAtLeft = numbersColumn < 40
  return (
    <svg className="ov-graph" width={width} height={height} role="img" aria-label={lang.cardTools.calculator.graph}>
      <g transform={`translate(${shift.x} ${shift.y})`}>
        <path className="ov-graph__fine" d={fine} />
        <path className="ov-graph__grid" d={grid} />
        <path className="ov-graph__axes" d={axes} />
        <g transform={`scale(${1 / PATH_UNITS})`} strokeWidth={3 * PATH_UNITS}>
          {curves.map(({ color }, index) => (
            <path key={color} className={`ov-graph__curve mod-color-${color}`} d={drawn.curves[index]} />
          ))}
        </g>
      </g>
      <g transform={`translate(${shift.x} ${numbersRow})`}>
        {columns
          .filter(({ at }) => Math.abs(at + shift.x - width / 2) <= width / 2)
          .map(({ value, text, at }) => {
            const seen = at + shift.x
            // Zero stands to the left of the vertical axis. Within 16 pixels of an edge a number
            // is anchored so that it grows inwards, not out of sight.
            const anchor = value === 0 || seen > width - 16 ? 'end' : seen < 16 ? 'start' : 'middle'
            return (
              <text key={value} x={value === 0 ? at - 6 : at} textAnchor={anchor}>
                {text}
              </text>
            )
          })}
      </g>
      <g
        transform={`translate(${isAtLeft ? Math.max(6, origin.x + shift.x + 6) : numbersColumn} ${shift.y})`}
        textAnchor={isAtLeft ? 'start' : 'end'}
      >
        {rows
          .filter(({ at }) => Math.abs(at + shift.y - height / 2) < height / 2 - 5)
          .map(({ value, text, at }) => (
            <text key={value} y={at + 5}>
              {text}
            </text>
          ))}
      </g>
    </svg>
  )
}
