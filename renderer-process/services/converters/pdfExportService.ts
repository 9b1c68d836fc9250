import type { PDFDocumentProxy } from 'pdfjs-dist'
import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { fileAddress } from '../../utils/fileAddress.ts'
import { joinPath } from '../../utils/fileName.ts'
import { toBase64 } from '../../utils/toBase64.ts'
import { i18n } from '../i18n.ts'

export interface ConversionOptions {
  /** Ends the conversion before its next page. */
  signal?: AbortSignal
  /** Without a page it is too late to end the conversion. */
  onProgress?: (page?: number, pages?: number) => unknown
}

export interface PageImageOptions extends ConversionOptions {
  /** 1 draws a pixel for each point of the page. */
  scale?: number
  fileNamePrefix?: string
}

/** While one page's picture is packed and written, the next is drawn. More are never held. */
const pagesAtATime = 2

/** Draws the pages of PDF documents. */
export const pdfExportService = {
  /** Writes a PNG file for each page, by default into a new temporary folder, and gives the paths in page order. */
  async exportPagesAsImage(filePath: string, outputFolder?: string, options: PageImageOptions = {}): Promise<string[]> {
    const { scale = 1, fileNamePrefix = 'images', signal, onProgress } = options
    const pdf = await readPDFDocument(filePath)
    const folder = outputFolder ?? (await FileSystemUtils.createTempDirectory())
    const paths = Array.from({ length: pdf.numPages }, (_, place) =>
      joinPath(folder, `${fileNamePrefix}${place + 1}.png`),
    )
    const pages = paths.entries()
    let failure: { error: unknown } | undefined
    const exportPages = async () => {
      const canvas = document.createElement('canvas')
      for (const [place, path] of pages) {
        signal?.throwIfAborted()
        onProgress?.(place + 1, pdf.numPages)
        await drawPage(pdf, place + 1, canvas, scale)
        await exportFile(canvas, path)
        if (failure) return
      }
    }
    const noteFailure = (error: unknown) => {
      failure ??= { error }
    }
    await Promise.all(Array.from({ length: pagesAtATime }, () => exportPages().catch(noteFailure)))
    await pdf.loadingTask.destroy()
    if (!failure) return paths
    if (!outputFolder) await FileSystemUtils.removeDirectory(folder)
    throw failure.error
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
  const loading = getDocument({
    data: await file.arrayBuffer(),
    cMapUrl: resources('cmaps'),
    standardFontDataUrl: resources('standard_fonts'),
    wasmUrl: resources('wasm'),
    iccUrl: resources('iccs'),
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
    const viewport = page.getViewport({ scale })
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

async function exportFile(canvas: HTMLCanvasElement, path: string): Promise<void> {
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  if (!picture) throw new Error('A page of the document is too large to be drawn')
  await FileSystemUtils.writeFile(path, await toBase64(picture), { encoding: 'base64', flush: false })
}
