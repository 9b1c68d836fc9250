import type { Point } from '../../kit/DisplayObject.ts'
import type { ScrollMode } from '../GAME_COMPONENTS.ts'

/** Lets one piece of code serve both directions: "along" is the way that a list scrolls. */
export interface ScrollAxis {
  /** Turns along and across into x and y, or into width and height, and back. */
  pair(first: number, second: number): [number, number]
  along(point: Point): number
}

export function getScrollAxis(mode: ScrollMode): ScrollAxis {
  return mode === 'VERTICAL'
    ? { pair: (first, second) => [second, first], along: ({ y }) => y }
    : { pair: (first, second) => [first, second], along: ({ x }) => x }
}
