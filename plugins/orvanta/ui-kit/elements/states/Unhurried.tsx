import { type ReactNode, useRef } from 'react'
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

function OnceInView({ children }: { children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null)
  const isInView = useInView(place, true)
  const isPrinted = useIsPrinted()
  return isInView || isPrinted ? children : <div ref={place} style={{ height: HEIGHT }} />
}
