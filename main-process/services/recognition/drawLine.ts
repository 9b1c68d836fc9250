import { boundsOf, distanceToSegment, type Pair, type Stroke, segmentsOf } from '#common/shell/recognition/strokes.ts'

export const LINE_HEIGHT = 48
const MARGIN = 5
const PEN_WIDTH = 2.6
/** A long dash must not become a picture without end. */
const WIDEST = 3200

/** A line of writing as the model takes it: black (−1) on white (1), row after row. `squeeze` narrows it. */
export function drawLine(strokes: readonly Stroke[], squeeze = 1): { pixels: Float32Array; width: number } {
  const box = boundsOf(strokes)
  const scale = Math.min((LINE_HEIGHT - 2 * MARGIN) / (box.height || 1), WIDEST / (box.width || 1))
  const width = Math.max(LINE_HEIGHT, Math.ceil(box.width * scale * squeeze) + 2 * MARGIN)
  const place = ([x, y]: Pair): Pair => [
    width / 2 + (x - box.x) * scale * squeeze,
    LINE_HEIGHT / 2 + (y - box.y) * scale,
  ]
  const pixels = new Float32Array(width * LINE_HEIGHT).fill(1)
  for (const segment of strokes.flatMap((stroke) => segmentsOf(stroke.map(place)))) {
    const { left, right, top, bottom } = boundsOf([segment])
    for (let y = Math.floor(top - PEN_WIDTH); y < bottom + PEN_WIDTH; y++) {
      for (let x = Math.floor(left - PEN_WIDTH); x < right + PEN_WIDTH; x++) {
        const ink = Math.min(1, PEN_WIDTH / 2 + 0.5 - distanceToSegment([x + 0.5, y + 0.5], ...segment))
        if (ink > 0) pixels[y * width + x] = Math.min(pixels[y * width + x]!, 1 - 2 * ink)
      }
    }
  }
  return { pixels, width }
}
