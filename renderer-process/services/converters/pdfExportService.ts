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

/** Draws the pages of PDF documents. */
export const pdfExportService = {
  /**
   * Writes a PNG file for each page, by default into a new temporary folder, and gives the paths in page order. While
   * one page is written, the next is drawn; more are never held.
   */
  async exportPagesAsImage(filePath: string, outputFolder?: string, options: PageImageOptions = {}): Promise<string[]> {
    const { scale = 1, fileNamePrefix = 'images', signal, onProgress } = options
    const pdf = await readPDFDocument(filePath)
    const folder = outputFolder ?? (await FileSystemUtils.createTempDirectory())
    const canvas = document.createElement('canvas')
    const packer = new Worker(new URL('./pngWorker.ts', import.meta.url), { type: 'module' })
    const paths: string[] = []
    let lastWritten: Promise<unknown> = Promise.resolve()
    try {
      for (let number = 1; number <= pdf.numPages; number++) {
        signal?.throwIfAborted()
        onProgress?.(number, pdf.numPages)
        await drawPage(await pdf.getPage(number), canvas, scale)
        await lastWritten
        const path = joinPath(folder, `${fileNamePrefix}${number}.png`)
        paths.push(path)
        lastWritten = exportFile(await createImageBitmap(canvas), packer, path)
        // A failure is met at the next page; until then nobody waits for it.
        lastWritten.catch(() => {})
      }
      await lastWritten
      return paths
    } catch (error) {
      await lastWritten.catch(() => {})
      if (!outputFolder) await FileSystemUtils.removeDirectory(folder)
      throw error
    } finally {
      packer.terminate()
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

async function exportFile(picture: ImageBitmap, packer: Worker, path: string): Promise<void> {
  const packed = await new Promise<string>((resolve, reject) => {
    packer.onmessage = ({ data }) => resolve(data)
    packer.onerror = ({ message }) => reject(new Error(message))
    packer.postMessage(picture, [picture])
  })
  await FileSystemUtils.writeFile(path, packed, { encoding: 'base64', flush: false })
}
