import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import { type GraphView, multiplesBetween, pixelsPerUnit, roundStep } from './graphView.ts'
import { formatNumber, type Term } from './readLine.ts'
import { traceCurve } from './traceCurve.ts'

/** How far a sheet reaches beyond each edge of the graph, in pixels. */
const MARGIN = 128

/** The least room between two numbers of an axis, in pixels. */
const NUMBER_ROOM = 44

interface AxisNumber {
  value: number
  text: string
  /** Its pixel across or down. */
  at: number
}

/** A graph with more around it than is seen. All places are those of the graph while the sheet lies in its middle. */
export interface Sheet {
  fine: string
  grid: string
  axes: string
  curves: string[]
  columns: AxisNumber[]
  rows: AxisNumber[]
  /** The axes' own places, which may lie far outside. */
  origin: Point
}

/** The sheet for a view, and how far it is moved. Panning moves it, until its edge comes near and the next one is due. */
export function sheetUnder(view: GraphView, size: Size): { sheet: GraphView; shift: Point } {
  const scale = pixelsPerUnit(view, size)
  const nearest = (middle: number) => Math.round((middle * scale) / (2 * MARGIN)) * 2 * MARGIN
  const [column, row] = [nearest(view.x), nearest(view.y)]
  return {
    sheet: { x: column / scale, y: row / scale, span: view.span },
    shift: { x: toTenths(column - view.x * scale), y: toTenths(view.y * scale - row) },
  }
}

export function drawSheet(view: GraphView, size: Size, curves: readonly Term[]): Sheet {
  const { width, height } = size
  const scale = pixelsPerUnit(view, size)
  const [across, down] = [(width / 2 + MARGIN) / scale, (height / 2 + MARGIN) / scale]
  const columnOf = (x: number) => toTenths(width / 2 + (x - view.x) * scale)
  const rowOf = (y: number) => toTenths(height / 2 - (y - view.y) * scale)
  const xs = (step: number) => multiplesBetween(view.x - across, view.x + across, step)
  const ys = (step: number) => multiplesBetween(view.y - down, view.y + down, step)
  const linesAt = (columns: number[], rows: number[]) =>
    [
      ...columns.map((x) => `M${columnOf(x)} ${-MARGIN}V${height + MARGIN}`),
      ...rows.map((y) => `M${-MARGIN} ${rowOf(y)}H${width + MARGIN}`),
    ].join('')

  const plainStep = roundStep(NUMBER_ROOM / scale)
  const digits = Math.max(...xs(plainStep).map((x) => formatNumber(x).length))
  const step = digits > 4 ? roundStep((digits * 10) / scale) : plainStep
  const fineStep = roundStep(step / 5.5)
  const numbersOf = (values: number[], placeOf: (value: number) => number) =>
    values.map((value) => ({ value, text: formatNumber(value), at: placeOf(value) }))
  return {
    fine: linesAt(xs(fineStep), ys(fineStep)),
    grid: linesAt(xs(step), ys(step)),
    axes: linesAt(Math.abs(view.x) < across ? [0] : [], Math.abs(view.y) < down ? [0] : []),
    curves: curves.map((curve) => traceCurve(curve, view, size, MARGIN)),
    columns: numbersOf(xs(step), columnOf),
    rows: numbersOf(ys(step).filter(Boolean), rowOf),
    origin: { x: columnOf(0), y: rowOf(0) },
  }
}

const toTenths = (pixels: number) => Math.round(pixels * 10) / 10
