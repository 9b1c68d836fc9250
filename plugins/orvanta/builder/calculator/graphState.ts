import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { type GraphView, HOME_VIEW, limitView } from './graphView.ts'
import type { AngleUnit } from './readLine.ts'

export interface Line {
  text: string
  /** One of the `MOST_LINES` colours. No two lines have the same. */
  color: number
  hidden?: boolean
}

/** What a calculator keeps in its component's `properties`. */
export interface GraphState {
  lines: Line[]
  view: GraphView
  angleUnit: AngleUnit
}

export const MOST_LINES = 10

/** Whatever is stored, which may be anybody's work, there is a line to write on and a view that can be drawn. */
export function readGraphState(properties: Record<string, unknown> = {}): GraphState {
  const stored = Array.isArray(properties.lines) ? properties.lines.filter(isPlainObject).slice(0, MOST_LINES) : []
  const lines: Line[] = []
  for (const { text, color, hidden } of stored) {
    const own = freeColors(lines).find((free) => free === color) ?? newLine(lines).color
    lines.push({ text: typeof text === 'string' ? text : '', color: own, ...(hidden === true && { hidden }) })
  }
  const { x, y, span } = isPlainObject(properties.view) ? properties.view : HOME_VIEW
  const isView = [x, y, span].every(Number.isFinite)
  return {
    lines: lines.length > 0 ? lines : [newLine([])],
    view: isView ? limitView({ x: Number(x), y: Number(y), span: Number(span) }) : HOME_VIEW,
    angleUnit: properties.angleUnit === 'degrees' ? 'degrees' : 'radians',
  }
}

export const newLine = (others: readonly Line[]): Line => ({ text: '', color: freeColors(others)[0] ?? 0 })

function freeColors(lines: readonly Line[]): number[] {
  return [...Array(MOST_LINES).keys()].filter((color) => !lines.some((line) => line.color === color))
}
