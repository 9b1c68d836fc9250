import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { getDocument, type PDFDocumentProxy, VerbosityLevel } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { Pages } from './records.ts'

const LIBRARY = dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json'))
/** A small file can claim to hold a huge picture. */
const MOST_PIXELS = 64_000_000

/** Nothing for a file that is damaged or locked by a password. For a worker thread. */
export function measurePdf(path: string): Promise<Pages | undefined> {
  return withDocument(path, async (document) => {
    const { width, height } = (await document.getPage(1)).getViewport({ scale: 1 })
    return { count: document.numPages, width, height }
  })
}

/** A page, counted from 1, as a WebP picture with so many pixels on its longer side. For a worker thread. */
export function drawPdfPage(path: string, number: number, longerSide: number): Promise<Uint8Array | undefined> {
  return withDocument(path, async (document) => {
    const page = await document.getPage(number)
    const { width, height } = page.getViewport({ scale: 1 })
    const viewport = page.getViewport({ scale: longerSide / Math.max(width, height) })
    const canvas = createCanvas(Math.round(viewport.width) || 1, Math.round(viewport.height) || 1)
    // The library takes this canvas for a browser's.
    await page.render({ canvas: canvas as never, viewport }).promise
    return new Uint8Array(await canvas.encode('webp', 90))
  })
}

async function withDocument<Result>(path: string, use: (document: PDFDocumentProxy) => Promise<Result>) {
  const loading = getDocument({
    data: new Uint8Array(await readFile(path)),
    isEvalSupported: false,
    maxImageSize: MOST_PIXELS,
    verbosity: VerbosityLevel.ERRORS,
    cMapUrl: `${LIBRARY}/cmaps/`,
    iccUrl: `${LIBRARY}/iccs/`,
    standardFontDataUrl: `${LIBRARY}/standard_fonts/`,
    wasmUrl: `${LIBRARY}/wasm/`,
  })
  try {
    return await use(await loading.promise)
  } catch {
    // Whatever the library stumbles over, to the caller the file can't be read.
    return undefined
  } finally {
    await loading.destroy()
  }
}
