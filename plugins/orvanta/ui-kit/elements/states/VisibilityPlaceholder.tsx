import { type ReactNode, useRef } from 'react'
import { useInView } from './useInView.ts'

export interface VisibilityPlaceholderProps {
  width: number
  height: number
  children?: ReactNode
}

/** A box of fixed size that holds its children only while it is on the screen. */
export function VisibilityPlaceholder({ width, height, children }: VisibilityPlaceholderProps) {
  const box = useRef<HTMLDivElement>(null)
  const isVisible = useInView(box)
  return (
    <div ref={box} className="ov-visibility-placeholder" style={{ width, height }}>
      {isVisible && children}
    </div>
  )
}
