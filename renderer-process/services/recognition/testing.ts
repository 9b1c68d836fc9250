import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Pair, Stroke } from '#common/shell/recognition/strokes.ts'

const font = readFileSync(createRequire(import.meta.url).resolve('hersheytext/svg_fonts/HersheySans1.svg'), 'utf8')
/** Of a capital, in the font's units. */
const CAPITAL = 662

/** The strokes of a text in plain print, standing on the line at `y`, with capitals of this height. */
export function handwrite(text: string, [left, y]: Pair, height = 60): Stroke[] {
  const scale = height / CAPITAL
  let x = left
  return [...text].flatMap((character) => {
    const glyph = font.split('<glyph').find((entry) => entry.includes(`unicode="${character}"`))!
    const start = x
    x += Number(/horiz-adv-x="([\d.]+)"/.exec(glyph)![1]) * scale
    const moves = (/ d="([^"]*)"/.exec(glyph)?.[1] ?? '').split('M').filter((move) => move.trim())
    return moves.map((move) =>
      move.split('L').map((point): Pair => {
        const [across = 0, up = 0] = point.trim().split(/\s+/).map(Number)
        return [start + across * scale, y - up * scale]
      }),
    )
  })
}

/** As an unsteady hand would draw it, the same each time. */
export function wobble(stroke: Stroke, by: number): Stroke {
  return stroke.map(([x, y]) => [x + by * Math.sin(y / 9 + x / 31), y + by * Math.cos(x / 11 - y / 23)])
}

/** A part of an ellipse around the middle, from one angle to another. */
export function curve([x, y]: Pair, [across, down]: Pair, from = 0, to = 2 * Math.PI): Stroke {
  return Array.from({ length: 61 }, (_, step) => {
    const angle = from + ((to - from) * step) / 60
    return [x + across * Math.cos(angle), y + down * Math.sin(angle)]
  })
}
