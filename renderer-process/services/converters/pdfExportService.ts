import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { fileAddress } from '../../utils/fileAddress.ts'
import { joinPath } from '../../utils/fileName.ts'

export interface ConversionOptions {
  /** Ends the conversion before its next page. */
  signal?: AbortSignal
  onProgress?: (page: number, pages: number) => unknown
}

export interface PageImageOptions extends ConversionOptions {
  /** 1 draws a pixel for each point of the page. */
  scale?: number
  fileNamePrefix?: string
}

const pagesAtOnce = 3

/** Draws the pages of PDF documents. */
export const pdfExportService = {
  /**
   * Writes a PNG file for each page, by default into a new temporary folder, and gives the paths in page order. A few
   * pages are under way at a time, however many there are.
   */
  async exportPagesAsImage(filePath: string, outputFolder?: string, options: PageImageOptions = {}): Promise<string[]> {
    const { scale = 1, fileNamePrefix = 'images', signal, onProgress } = options
    const pdf = await readPDFDocument(filePath)
    const folder = outputFolder ?? (await FileSystemUtils.createTempDirectory())
    const paths = Array.from({ length: pdf.numPages }, (_, place) =>
      joinPath(folder, `${fileNamePrefix}${place + 1}.png`),
    )
    const waiting = paths.entries()
    let written = 0
    const exportPages = async () => {
      const canvas = document.createElement('canvas')
      const packer = new Worker(new URL('./pngWorker.ts', import.meta.url), { type: 'module' })
      try {
        for (const [place, path] of waiting) {
          signal?.throwIfAborted()
          await drawPage(await pdf.getPage(place + 1), canvas, scale)
          await exportFile(canvas, packer, path)
          onProgress?.(++written, pdf.numPages)
        }
      } finally {
        packer.terminate()
      }
    }
    onProgress?.(written, pdf.numPages)
    const work = Array.from({ length: pagesAtOnce }, exportPages)
    try {
      await Promise.all(work)
      return paths
    } catch (error) {
      // No page may come after the folder is gone.
      await pdf.loadingTask.destroy()
      await Promise.allSettled(work)
      if (!outputFolder) await FileSystemUtils.removeDirectory(folder)
      throw error
    } finally {
      await pdf.loadingTask.destroy()
    }
  },
}

/** The library and what it needs for rare fonts and pictures lie beside the shell's pages. */
async function readPDFDocument(filePath: string): Promise<PDFDocumentProxy> {
  const [{ getDocument, GlobalWorkerOptions }, { default: workerSrc }] = await Promise.all([
    import('pdfjs-dist'),
    import('pdfjs-dist/build/pdf.worker.min.mjs?url'),
  ])
  GlobalWorkerOptions.workerSrc = workerSrc
  const file = await fetch(fileAddress(filePath))
  const resources = (name: string) => new URL(`../../pdf/${name}/`, location.href).href
  return getDocument({
    data: await file.arrayBuffer(),
    cMapUrl: resources('cmaps'),
    standardFontDataUrl: resources('standard_fonts'),
    wasmUrl: resources('wasm'),
    iccUrl: resources('iccs'),
  }).promise
}

async function drawPage(page: PDFPageProxy, canvas: HTMLCanvasElement, scale: number): Promise<void> {
  const viewport = page.getViewport({ scale })
  canvas.width = viewport.width
  canvas.height = viewport.height
  // As for paper, which doesn't wait for the screen's frames: a hidden window has none.
  await page.render({ canvas, viewport, intent: 'print' }).promise
  page.cleanup()
}

async function exportFile(canvas: HTMLCanvasElement, packer: Worker, path: string): Promise<void> {
  const bitmap = await createImageBitmap(canvas)
  const picture = await new Promise<string>((resolve, reject) => {
    packer.onmessage = ({ data }) => resolve(data)
    packer.onerror = ({ message }) => reject(new Error(message))
    packer.postMessage(bitmap, [bitmap])
  })
  await FileSystemUtils.writeFile(path, picture, { encoding: 'base64', flush: false })
}
