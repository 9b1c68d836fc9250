import { useEffect, useRef } from 'react'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'
import { printName } from '#foundation/events/namePrints.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ensureSignedIn } from '#foundation/rest/ensureSignedIn.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TYPESETTING } from '#foundation/utils/embeddedMath.ts'

export interface PrintFrameProps {
  printerUrl?: string
  /**
   * The page is ready once it holds an element of this class and its pictures, fonts and formulas are there, and nothing
   * has `data-unfinished`.
   */
  printerWrapperClass?: string
  /** The frame is done, and can go: it has printed, or has told the user that it can't. */
  onEntityDidPrint?: () => unknown
}

const RETRY_MS = 1000
const SETTLE_MS = 100
const PATIENCE_MS = 60_000

/** A frame that its browser still draws from. */
let drawnFrom: HTMLIFrameElement | undefined

/** Loads a page out of sight and prints it as soon as it is complete. */
export function PrintFrame({ printerUrl = '?#/', printerWrapperClass = 'spa', onEntityDidPrint }: PrintFrameProps) {
  const latest = useRef({ printerWrapperClass, onEntityDidPrint })
  useEffect(() => {
    latest.current = { printerWrapperClass, onEntityDidPrint }
  })
  useEffect(() => {
    let frame: HTMLIFrameElement | undefined
    let timer: ReturnType<typeof setTimeout>
    let waited = 0
    const check = (opened: HTMLIFrameElement) => {
      const page = opened.contentDocument
      try {
        if (page && isReady(page, latest.current.printerWrapperClass)) print(opened, page)
        else if (waited >= PATIENCE_MS) throw new Error('The page did not become ready.')
        else {
          waited += RETRY_MS
          timer = setTimeout(check, RETRY_MS, opened)
          return
        }
      } catch (error) {
        ErrorLog.error('PrintFrame -> print', error)
        showError(lang.core.errors.printFailed)
      }
      timer = setTimeout(() => latest.current.onEntityDidPrint?.(), SETTLE_MS)
    }
    let isGone = false
    // A page that its user may not see leads elsewhere.
    void ensureSignedIn().then((isSignedIn) => {
      if (isGone) return
      if (!isSignedIn) return latest.current.onEntityDidPrint?.()
      frame = openFrame(printerUrl)
      check(frame)
    })
    return () => {
      isGone = true
      clearTimeout(timer)
      if (frame !== drawnFrom) frame?.remove()
    }
  }, [printerUrl])
  return null
}

/**
 * It stands outside of its owner's elements, as it may have to stay longer. It comes with its address: some browsers count a
 * later one as a step, and Back would only empty the frame.
 */
function openFrame(src: string): HTMLIFrameElement {
  drawnFrom?.remove()
  drawnFrom = undefined
  const frame = document.createElement('iframe')
  Object.assign(frame, { name: PRINT_FRAME, title: PRINT_FRAME, tabIndex: -1, src })
  frame.setAttribute('aria-hidden', 'true')
  // As large as a sheet of paper: without room, cards on the page would find no size for themselves.
  Object.assign(frame.style, { position: 'fixed', inset: 0, width: '880px', height: '1200px', visibility: 'hidden' })
  document.body.append(frame)
  return frame
}

/**
 * Browsers name the file after the page around the frame. Most have printed when they go on. Those of tablets go on at once,
 * and draw the pages later, anew for each size of paper: there the frame stays until the next one.
 */
function print(frame: HTMLIFrameElement, page: Document): void {
  const { title } = document
  document.title = printName(page) || title
  let hasPrinted = false
  page.defaultView?.addEventListener('afterprint', () => (hasPrinted = true))
  page.defaultView?.print()
  document.title = title
  if (!hasPrinted) drawnFrom = frame
}

function isReady(page: Document, wrapperClass: string): boolean {
  if (page.getElementsByClassName(wrapperClass).length === 0 || page.querySelector('[data-unfinished]')) return false
  // Only text that is laid out asks for its fonts.
  page.body.getBoundingClientRect()
  const isTypeset = !page.documentElement.hasAttribute(TYPESETTING) && page.fonts?.status !== 'loading'
  return isTypeset && [...page.images].every(({ complete }) => complete)
}
