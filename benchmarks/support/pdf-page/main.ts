/*
 * Puts three timers on the global object, for a caller outside the page: one for the converter
 * service and two for the bare library. Each resolves with milliseconds, loading the file
 * included, and rejects if the work fails.
 */
import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist'
import workerSrc from 'pdfjs-dist/build/pdf.worker.min.mjs?url'
import { fileAddress } from '#common/shell/fileAddress.ts'
import { pdfConverterService } from '#renderer-process/services/converters/pdfConverterService.ts'

/** Nothing but the library, drawing one page after the other. `finish` takes what was drawn. */
async function drawPages(filePath: string, finish: (canvas: HTMLCanvasElement) => unknown): Promise<void> {
  GlobalWorkerOptions.workerSrc = workerSrc
  const data = await (await fetch(fileAddress(filePath))).arrayBuffer()
  const standardFontDataUrl = new URL('../../../renderer-process/pdf/standard_fonts/', location.href).href
  const pdf = await getDocument({ data, standardFontDataUrl }).promise
  // All pages share this canvas, and setting its size clears it. So `finish` is awaited before the
  // next page begins.
  const canvas = document.createElement('canvas')
  // PDF.js counts pages from 1, hence `<=`.
  for (let number = 1; number <= pdf.numPages; number++) {
    const page = await pdf.getPage(number)
    const viewport = page.getViewport({ scale: 1 })
    canvas.width = viewport.width
    canvas.height = viewport.height
    await page.render({ canvas, viewport }).promise
    await finish(canvas)
    page.cleanup()
  }
  // Ends the document's worker as well, so that a later timing doesn't find one running.
  await pdf.loadingTask.destroy()
}

/** Until somebody looks, the browser only notes what is to be drawn. */
const look = (canvas: HTMLCanvasElement) => canvas.getContext('2d')!.getImageData(0, 0, 1, 1)
/**
 * `toBlob` answers through a callback, so the promise keeps the time running until the PNG is
 * encoded.
 */
const makePicture = (canvas: HTMLCanvasElement) => new Promise((resolve) => canvas.toBlob(resolve, 'image/png'))

async function time(work: () => Promise<void>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

Object.assign(globalThis, {
  timeConversion: (filePath: string, lesson: string) => time(() => pdfConverterService.convert(filePath, lesson)),
  timeDrawing: (filePath: string) => time(() => drawPages(filePath, look)),
  timePictures: (filePath: string) => time(() => drawPages(filePath, makePicture)),
})
