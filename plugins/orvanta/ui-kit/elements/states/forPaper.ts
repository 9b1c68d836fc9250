let isDrawing = false

/** Whether what is drawn now goes onto paper, where nothing can follow later. */
export const isForPaper = (): boolean => isDrawing

/** Draws what has waited, as the page is about to be printed. */
export function drawForPaper(draw: () => void): void {
  isDrawing = true
  try {
    draw()
  } finally {
    isDrawing = false
  }
}
