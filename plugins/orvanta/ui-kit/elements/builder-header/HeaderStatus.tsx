import clsx from 'clsx'
import { useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'

/** In milliseconds. What is stored at every key would else be said at every key. */
const CALM = 1000

interface HeaderStatusProps {
  text?: string
  /** The icon before it, and what else marks it. */
  look?: string
}

/** Whether a document is stored, below its title. Who only hears the page is told of it as soon as the work pauses. */
export function HeaderStatus({ text, look }: HeaderStatusProps) {
  return (
    <>
      <p className={clsx('ov-builder-header__status ov-cut', look)}>{text}</p>
      <SpokenStatus text={text} />
    </>
  )
}

export function SpokenStatus({ text }: Pick<HeaderStatusProps, 'text'>) {
  const [told, tell] = useState<string>()
  const opened = useRef(text)
  useEffect(() => {
    // How a document was found is no news.
    if (opened.current === text) return
    opened.current = undefined
    const timer = setTimeout(() => tell(text), CALM)
    return () => {
      clearTimeout(timer)
      tell(undefined)
    }
  }, [text])
  return createPortal(
    <span className="ov-hidden-label" role="status">
      {told}
    </span>,
    document.body,
  )
}
