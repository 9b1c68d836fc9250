import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { type GraphView, multiplesBetween, pixelsPerUnit, roundStep } from './graphView.ts'
import { formatNumber, type Term } from './readLine.ts'
import { PATH_UNITS, traceCurve } from './traceCurve.ts'

export interface GraphProps extends Size {
  view: GraphView
  curves: readonly { curve: Term; color: number }[]
}

/** The least room between two numbers of an axis, in pixels. */
const NUMBER_ROOM = 44

/** Axes, grid and curves. */
export function Graph({ view, curves, width, height }: GraphProps) {
  const size = { width, height }
  const scale = pixelsPerUnit(view, size)
  const [across, down] = [width / 2 / scale, height / 2 / scale]
  const columnOf = (x: number) => Math.round((width / 2 + (x - view.x) * scale) * 10) / 10
  const rowOf = (y: number) => Math.round((height / 2 - (y - view.y) * scale) * 10) / 10
  const xs = (step: number) => multiplesBetween(view.x - across, view.x + across, step)
  const ys = (step: number) => multiplesBetween(view.y - down, view.y + down, step)
  const linesAt = (columns: number[], rows: number[]) =>
    [...columns.map((x) => `M${columnOf(x)} 0V${height}`), ...rows.map((y) => `M0 ${rowOf(y)}H${width}`)].join('')

  const plainStep = roundStep(NUMBER_ROOM / scale)
  const digits = Math.max(...xs(plainStep).map((x) => formatNumber(x).length))
  const step = digits > 4 ? roundStep((digits * 10) / scale) : plainStep
  const fineStep = roundStep(step / 5.5)
  // The numbers of an axis that is out of sight stay at the edge that it has left by.
  const numbersRow = Math.min(height - 6, Math.max(16, rowOf(0) + 16))
  const numbersColumn = Math.min(width - 6, columnOf(0) - 6)
  const isAtLeft = numbersColumn < 40
  return (
    <svg className="ov-graph" {...size} role="img" aria-label={lang.cardTools.calculator.graph}>
      <path className="ov-graph__fine" d={linesAt(xs(fineStep), ys(fineStep))} />
      <path className="ov-graph__grid" d={linesAt(xs(step), ys(step))} />
      <path
        className="ov-graph__axes"
        d={linesAt(Math.abs(view.x) < across ? [0] : [], Math.abs(view.y) < down ? [0] : [])}
      />
      <g transform={`scale(${1 / PATH_UNITS})`} strokeWidth={3 * PATH_UNITS}>
        {curves.map(({ curve, color }) => (
          <path key={color} className={`ov-graph__curve mod-color-${color}`} d={traceCurve(curve, view, size)} />
        ))}
      </g>
      {xs(step).map((x) => {
        const column = columnOf(x)
        const anchor = x === 0 || column > width - 16 ? 'end' : column < 16 ? 'start' : 'middle'
        return (
          <text key={x} x={x === 0 ? column - 6 : column} y={numbersRow} textAnchor={anchor}>
            {formatNumber(x)}
          </text>
        )
      })}
      {ys(step)
        .filter(Boolean)
        .map((y) => (
          <text
            key={y}
            x={isAtLeft ? Math.max(6, columnOf(0) + 6) : numbersColumn}
            y={rowOf(y) + 5}
            textAnchor={isAtLeft ? 'start' : 'end'}
          >
            {formatNumber(y)}
          </text>
        ))}
    </svg>
  )
}
