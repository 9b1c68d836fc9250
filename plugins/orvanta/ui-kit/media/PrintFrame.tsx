import { useEffect, useRef } from 'react'

export interface PrintFrameProps {
  printerUrl?: string
  /** The page is ready once it holds an element of this class and its pictures have loaded. */
  printerWrapperClass?: string
  onEntityDidPrint?: () => unknown
}

const RETRY_MS = 1000
const SETTLE_MS = 100

/** Loads a page out of sight and prints it as soon as it is complete. */
export function PrintFrame({ printerUrl = '?#/', printerWrapperClass = 'spa', onEntityDidPrint }: PrintFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const latest = useRef({ printerWrapperClass, onEntityDidPrint })
  useEffect(() => {
    latest.current = { printerWrapperClass, onEntityDidPrint }
  })
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const check = () => {
      const page = frame.current?.contentDocument
      if (!page || !isReady(page, latest.current.printerWrapperClass)) {
        timer = setTimeout(check, RETRY_MS)
        return
      }
      page.defaultView?.print()
      timer = setTimeout(() => latest.current.onEntityDidPrint?.(), SETTLE_MS)
    }
    check()
    return () => clearTimeout(timer)
  }, [])
  return (
    <iframe
      ref={frame}
      name="print-iframe"
      title="print-iframe"
      aria-hidden
      tabIndex={-1}
      src={printerUrl}
      style={{ width: 0, height: 0, border: 0 }}
    />
  )
}

const isReady = (page: Document, wrapperClass: string) =>
  page.getElementsByClassName(wrapperClass).length > 0 && [...page.images].every(({ complete }) => complete)
