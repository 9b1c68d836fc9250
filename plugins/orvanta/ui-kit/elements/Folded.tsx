import './folded.css'
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from './buttons/Button.tsx'

const DEFAULT_LINES_NUM = 4

interface FoldedProps {
  /** What the text goes by: another one is measured anew. */
  content: string
  lines?: number
  showMoreText?: string
  showLessText?: string
  /** One element with the text. */
  children: ReactNode
}

/** A text that is cut to a number of lines until the reader asks for the rest. */
export function Folded({
  content,
  lines = DEFAULT_LINES_NUM,
  showMoreText = lang.elementEditor.elementTruncateWithEllipsis.showMore,
  showLessText = lang.elementEditor.elementTruncateWithEllipsis.showLess,
  children,
}: FoldedProps) {
  const container = useRef<HTMLDivElement>(null)
  const [clamp, setClamp] = useState<number>()
  const [isExpanded, setExpanded] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: other content is another element to measure
  useLayoutEffect(() => {
    const text = container.current!.firstElementChild as HTMLElement
    return measureTogether(text, () => {
      const height = clampHeight(text.offsetHeight, getComputedStyle(text.parentElement!).lineHeight, lines)
      return () => {
        setClamp(height)
        if (height === undefined) setExpanded(false)
      }
    })
  }, [content, lines])

  const handleShowToggle = (event: MouseEvent) => {
    event.preventDefault()
    setExpanded(!isExpanded)
  }
  const isLong = clamp !== undefined
  return (
    <div className="ov-truncate">
      <div
        ref={container}
        className="ov-truncate__content-container"
        style={isLong && !isExpanded ? { height: clamp, overflow: 'hidden' } : undefined}
      >
        {children}
      </div>
      {isLong && (
        <Button
          buttonType={4}
          wrapperCls="ov-truncate__toggle-button"
          text={isExpanded ? showLessText : showMoreText}
          onClick={handleShowToggle}
        />
      )}
    </div>
  )
}

/** What measures each text, and gives back what then changes the page. */
const measures = new Map<Element, () => () => void>()
let observer: ResizeObserver | undefined

/**
 * Measures a text once the browser has laid out the page anyway, before that is painted, and again when fonts, formulas or a
 * narrower window have changed it. All texts are measured before the first one changes the page: it is laid out once for a
 * whole list.
 */
function measureTogether(text: Element, measure: () => () => void): () => void {
  observer ??= new ResizeObserver((entries) => {
    const changes = entries.map(({ target }) => measures.get(target)?.())
    flushSync(() => {
      for (const change of changes) change?.()
    })
  })
  measures.set(text, measure)
  observer.observe(text)
  return () => {
    measures.delete(text)
    observer?.unobserve(text)
  }
}

/** The height that a text is cut to, in pixels; nothing if it fits. */
export function clampHeight(height: number, lineHeight: string, lines: number): number | undefined {
  const line = Number.parseInt(lineHeight, 10) || 10
  return height / line > lines ? Math.round(line * lines) - 5 : undefined
}
