// Kept for its names: nothing in the product uses this file.

import { type CSSProperties, type ReactNode, useCallback, useState } from 'react'
import { createPortal } from 'react-dom'

export interface IFrameContainerProps {
  sandbox?: string
  frameStyles?: CSSProperties
  defaultFrameStyles?: CSSProperties
  /** CSS texts for the frame's document. */
  head?: { styles?: string[] }
  title?: string
  children?: ReactNode
}

const WHOLE: CSSProperties = { width: '100%', height: '100%', border: 'none' }

/** Shows its children in a document of their own, out of reach of the page's styles. */
export function IFrameContainer({
  sandbox,
  frameStyles,
  defaultFrameStyles = WHOLE,
  head = {},
  title,
  children,
}: IFrameContainerProps) {
  const [inner, setInner] = useState<{ head: Element; wrapper: Element }>()
  // A frame may get a new document while it loads.
  const enter = useCallback((frame: HTMLIFrameElement | null) => {
    const page = frame?.contentDocument
    if (!page?.body) return
    let wrapper = page.getElementById('frameWrapper')
    if (!wrapper) {
      wrapper = page.createElement('div')
      wrapper.id = 'frameWrapper'
      page.body.append(wrapper)
    }
    setInner({ head: page.head, wrapper })
  }, [])
  return (
    <>
      <iframe
        ref={enter}
        title={title ?? ''}
        sandbox={sandbox}
        style={{ ...defaultFrameStyles, ...frameStyles }}
        onLoad={(event) => enter(event.currentTarget)}
      />
      {inner && head.styles && createPortal(<style>{head.styles.join('\n')}</style>, inner.head)}
      {inner && createPortal(children, inner.wrapper)}
    </>
  )
}
