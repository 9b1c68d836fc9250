import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { useOnceInView } from './useOnceInView.ts'

/** Letters of a text, with its markup, that is drawn at once wherever it stands. A few can ask for much. */
const LONGEST_AT_ONCE = 1000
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

function OnceInView({ isAtOnce, children }: { isAtOnce?: boolean; children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null)
  return useOnceInView(place, isAtOnce) ? children : <div ref={place} style={{ height: HEIGHT }} />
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
  const [letters] = useState(() => {
    const own = drawn.letters + length <= MOST_AT_ONCE ? length : 0
    drawn.letters += own
    return own
  })
  // A row that is folded away makes room, also for itself when it comes again.
  useEffect(
    () => () => {
      drawn.letters -= letters
    },
    [drawn, letters],
  )
  return <OnceInView isAtOnce={letters > 0 || isCurrent}>{children}</OnceInView>
}
