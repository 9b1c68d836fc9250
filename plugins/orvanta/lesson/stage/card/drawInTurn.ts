import { flushSync } from 'react-dom'
import { afterPaint } from '#foundation/utils/afterPaint.ts'

/** Milliseconds of one go. What a class usually draws takes few of them. */
const AT_ONCE = 50

const waiting = new Set<() => void>()
let isDrawing = false

/**
 * Draws once those who came before have been drawn, and the page is painted and answers in between, whatever lies on the
 * drawings of a whole hall. Call what it returns if it is no longer wanted.
 */
export function drawInTurn(draw: () => void): () => void {
  waiting.add(draw)
  if (!isDrawing) void drawAll()
  return () => void waiting.delete(draw)
}

async function drawAll(): Promise<void> {
  isDrawing = true
  while (waiting.size > 0) {
    await afterPaint()
    const end = performance.now() + AT_ONCE
    for (const draw of waiting) {
      waiting.delete(draw)
      flushSync(draw)
      if (performance.now() > end) break
    }
  }
  isDrawing = false
}
