import type { PDFDocumentProxy } from 'pdfjs-dist'
import { application } from '#common/shell/application.ts'
import { fileAddress } from '#common/shell/fileAddress.ts'
import { i18n } from '#common/shell/i18n.ts'
import { LARGEST_PICTURE } from '#foundation/richText/pictureData.ts'
import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { joinPath } from '../../utils/fileName.ts'
import { toBase64 } from '../../utils/toBase64.ts'

export interface ConversionOptions {
  /** Ends the conversion before its next page. */
  signal?: AbortSignal
  /** Without a page it is too late to end the conversion. */
  onProgress?: (page?: number, pages?: number) => unknown
}

export interface PageImageOptions extends ConversionOptions {
  /** Leaves out the pages after so many. */
  most?: number
  /** 1 draws a pixel for each point of the page. */
  scale?: number
  fileNamePrefix?: string
}

/** While one page's picture is packed and written, the next is drawn. More are never held. */
const pagesAtATime = 2

/** Pixels of a page's picture: more than a board has. A page may be as large as a house, and take a gigabyte. */
const LONGEST_SIDE = 4096

/** In milliseconds. Whoever turns pages mostly goes on to the next, and a large document takes long to be read. */
const longestRest = 60_000
let opened: { address: string; pdf: PDFDocumentProxy } | undefined
let closing: ReturnType<typeof setTimeout> | undefined
let lastDrawing: Promise<unknown> = Promise.resolve()

/** Draws the pages of PDF documents. */
export const pdfExportService = {
  /** Hands each page's picture to `take`, which may use the canvas until it resolves. Gives its answers in page order. */
  async drawPages<Result>(
    address: string,
    take: (canvas: HTMLCanvasElement, page: number) => Promise<Result>,
    { scale = 1, most = Infinity, signal, onProgress }: PageImageOptions = {},
  ): Promise<Result[]> {
    const pdf = await readPDFDocument(address)
    const results = new Array<Result>(Math.min(pdf.numPages, most))
    const places = results.keys()
    let failure: { error: unknown } | undefined
    const drawSome = async () => {
      const canvas = document.createElement('canvas')
      for (const place of places) {
        signal?.throwIfAborted()
        onProgress?.(place + 1, pdf.numPages)
        await drawPage(pdf, place + 1, canvas, scale)
        results[place] = await take(canvas, place + 1)
        if (failure) return
      }
    }
    const noteFailure = (error: unknown) => {
      failure ??= { error }
    }
    await Promise.all(Array.from({ length: pagesAtATime }, () => drawSome().catch(noteFailure)))
    await pdf.loadingTask.destroy()
    if (failure) throw failure.error
    return results
  },

  /** Draws one page, counted from 1, with so many pixels on its longer side. The document stays open for the next. */
  drawPage(address: string, pageNumber: number, longerSide: number): Promise<HTMLCanvasElement> {
    const drawing = lastDrawing.then(async () => {
      clearTimeout(closing)
      try {
        if (opened?.address !== address) await closeDocument()
        opened ??= { address, pdf: await readPDFDocument(address) }
        const { pdf } = opened
        const { width, height } = (await pdf.getPage(pageNumber)).getViewport({ scale: 1 })
        const canvas = document.createElement('canvas')
        await drawPage(pdf, pageNumber, canvas, longerSide / Math.max(width, height))
        return canvas
      } finally {
        closing = setTimeout(closeDocument, longestRest)
      }
    })
    lastDrawing = drawing.catch(() => {})
    return drawing
  },

  /** Writes a PNG file for each page, by default into a new temporary folder, and gives the paths in page order. */
  async exportPagesAsImage(filePath: string, outputFolder?: string, options: PageImageOptions = {}): Promise<string[]> {
    const { fileNamePrefix = 'images' } = options
    const folder = outputFolder ?? (await FileSystemUtils.createTempDirectory())
    const write = (canvas: HTMLCanvasElement, page: number) =>
      exportFile(canvas, joinPath(folder, `${fileNamePrefix}${page}.png`))
    try {
      return await pdfExportService.drawPages(fileAddress(filePath), write, options)
    } catch (error) {
      if (!outputFolder) await FileSystemUtils.removeDirectory(folder)
      throw error
    }
  },
}

async function closeDocument(): Promise<void> {
  const last = opened
  opened = undefined
  await last?.pdf.loadingTask.destroy()
}

/** The library lies beside the shell's pages, and is fetched by its address: a bridge script would have to hold it whole. */
async function readPDFDocument(address: string): Promise<PDFDocumentProxy> {
  const beside = (name: string) => fileAddress(`${application().info.paths.app}/renderer-process/pdf/${name}`)
  const library: typeof import('pdfjs-dist') = await import(/* @vite-ignore */ beside('pdf.min.mjs'))
  library.GlobalWorkerOptions.workerSrc = beside('pdf.worker.min.mjs')
  const file = await fetch(address)
  const loading = library.getDocument({
    data: await file.arrayBuffer(),
    // A picture of half a megabyte can take more memory than the computer has.
    maxImageSize: LARGEST_PICTURE,
    cMapUrl: beside('cmaps/'),
    standardFontDataUrl: beside('standard_fonts/'),
    wasmUrl: beside('wasm/'),
    iccUrl: beside('iccs/'),
  })
  try {
    return await loading.promise
  } catch (error) {
    await loading.destroy()
    throw unreadable(error)
  }
}

async function drawPage(
  pdf: PDFDocumentProxy,
  pageNumber: number,
  canvas: HTMLCanvasElement,
  scale: number,
): Promise<void> {
  try {
    const page = await pdf.getPage(pageNumber)
    const { width, height } = page.getViewport({ scale: 1 })
    const viewport = page.getViewport({ scale: Math.min(scale, LONGEST_SIDE / Math.max(width, height)) })
    canvas.width = viewport.width
    canvas.height = viewport.height
    // As for paper, which doesn't wait for the screen's frames: a hidden window has none.
    await page.render({ canvas, viewport, intent: 'print' }).promise
    page.cleanup()
  } catch (error) {
    throw unreadable(error)
  }
}

/** The library's own words are for programmers. */
function unreadable(cause: unknown): Error {
  const { damaged, locked } = i18n.components.panels.Apps.fileErrors
  return new Error((cause as Error).name === 'PasswordException' ? locked : damaged, { cause })
}

async function exportFile(canvas: HTMLCanvasElement, path: string): Promise<string> {
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  if (!picture) throw new Error('A page of the document is too large to be drawn')
  await FileSystemUtils.writeFile(path, await toBase64(picture), { encoding: 'base64', flush: false })
  return path
}
