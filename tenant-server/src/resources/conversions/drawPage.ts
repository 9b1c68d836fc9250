import { inWorker } from '../../work/inWorker.ts'

/** In pixels of the longer side. */
export const PAGE_SIZES = { full: 1920, thumbnail: 480 }

/** The picture of one page of a PDF file, or nothing when it can't be drawn. */
export async function drawPage(path: string, number: number, size: keyof typeof PAGE_SIZES) {
  const picture = await inWorker('drawPdfPage', path, number, PAGE_SIZES[size]).catch((error: Error) => {
    // It would take too long.
    if (error.name === 'AbortError') return undefined
    throw error
  })
  return picture && { bytes: Buffer.from(picture), type: 'image/webp' }
}
