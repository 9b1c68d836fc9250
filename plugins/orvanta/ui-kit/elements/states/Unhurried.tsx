import { createContext, type ReactNode, useContext, useRef, useState } from 'react'
import { useInView } from './useInView.ts'
import { useIsPrinted } from './useIsPrinted.ts'

/** Letters of a text, with its markup, that is drawn at once wherever it stands. A few can ask for much. */
export const LONGEST_AT_ONCE = 1000
/** As high as some paragraphs, so that few of them are in view together. */
const HEIGHT = 300

interface UnhurriedProps {
  /** Letters of the texts within it. */
  length: number
  children: ReactNode
}

/** Long texts of others are drawn once they are looked at or printed: those of a whole class together would hold the page up. */
export function Unhurried({ length, children }: UnhurriedProps) {
  return length > LONGEST_AT_ONCE ? <OnceInView>{children}</OnceInView> : children
}

interface OnceInViewProps {
  /** It is drawn wherever it stands, and stays so. */
  isAtOnce?: boolean
  children: ReactNode
}

function OnceInView({ isAtOnce = false, children }: OnceInViewProps) {
  const place = useRef<HTMLDivElement>(null)
  const [isKept, setKept] = useState(isAtOnce)
  if (isAtOnce && !isKept) setKept(true)
  const isInView = useInView(place, true)
  const isPrinted = useIsPrinted()
  return isKept || isInView || isPrinted ? children : <div ref={place} style={{ height: HEIGHT }} />
}

/** Letters that a list draws at once. Hundreds of usual questions have fewer. */
const MOST_AT_ONCE = 1_000_000

const Drawn = createContext({ letters: 0 })

/** A list in which others may have written without end: rows beyond what a page draws in a second wait until they are looked at. */
export function UnhurriedList({ children }: { children: ReactNode }) {
  const [drawn] = useState({ letters: 0 })
  return <Drawn value={drawn}>{children}</Drawn>
}

interface UnhurriedRowProps extends UnhurriedProps {
  /** Somebody works on it. */
  isCurrent?: boolean
}

export function UnhurriedRow({ length, isCurrent, children }: UnhurriedRowProps) {
  const drawn = useContext(Drawn)
  const [isNear] = useState(() => {
    drawn.letters += length
    return drawn.letters <= MOST_AT_ONCE
  })
  return <OnceInView isAtOnce={isNear || isCurrent}>{children}</OnceInView>
}
