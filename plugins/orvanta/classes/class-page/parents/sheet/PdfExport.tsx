/*
 * Turns a React component into a PDF of one page. The component is mounted in a hidden container,
 * reports through onRendered that it is complete, is copied to a canvas and then wrapped by
 * pageOfPicture. The container is removed whether or not this works.
 */
import { toCanvas } from 'html-to-image'
import type { ComponentType } from 'react'
import { createRoot } from 'react-dom/client'
import { saveBytes } from '#foundation/rest/download.ts'
import { pageOfPicture } from './pageOfPicture.ts'

/** US Letter at 96 pixels an inch. */
const PAGE = { width: 816, height: 1056 }
/** The same at 72 an inch. */
const POINTS = { width: 612, height: 792 }

export const PdfExport = {
  /** Draws a component out of sight, and saves a picture of it as a download of one page. */
  async saveAsPdf<Props extends object>(
    name: string,
    Sheet: ComponentType<Props & { onRendered?: () => void }>,
    props: Props,
  ) {
    const container = Object.assign(document.createElement('div'), { id: 'save-pdf-container', inert: true })
    container.style.cssText = 'position: fixed; top: 0; left: 0; width: 0; height: 0; overflow: hidden; opacity: 0'
    const inner = Object.assign(document.createElement('div'), { id: 'save-pdf-container-inner' })
    inner.style.width = `${PAGE.width}px`
    container.append(inner)
    document.body.append(container)
    // Replaced below by the promise's reject. React reports a render error through the root's
    // handler instead of throwing it from render, so without this link the wait would never end.
    let fail: (error: unknown) => void = () => {}
    const root = createRoot(inner, { onUncaughtError: (error) => fail(error) })
    try {
      await new Promise<void>((resolve, reject) => {
        fail = reject
        root.render(<Sheet {...props} onRendered={resolve} />)
      })
      // Captures the inner element, as the outer one has no size and is transparent. Twice the
      // pixels give 1632 by 2112.
      const canvas = await toCanvas(inner, { ...PAGE, pixelRatio: 2, backgroundColor: '#fff' })
      // A name like "Maths 4b" becomes "Maths_4b.pdf".
      saveBytes(await pageOfPicture(canvas, POINTS), `${name.replace(/[^a-z\d]/gi, '_')}.pdf`)
    } finally {
      root.unmount()
      container.remove()
    }
  },
}
