/*
 * Shows a formula that is only read: React renders an empty span, and drawFormula is given it on
 * mounting and whenever math or isBlock changes.
 */
import clsx from 'clsx'
import { memo, useLayoutEffect, useRef } from 'react'
import { drawFormula } from './typesetter.ts'

export interface MathTypesetViewProps {
  /** LaTeX. */
  math?: string
  /** On a line of its own. */
  isBlock?: boolean
}

export const MathTypesetView = memo(function MathTypesetView({ math = '', isBlock = false }: MathTypesetViewProps) {
  const element = useRef<HTMLSpanElement>(null)
  // A layout effect runs before the browser paints.
  useLayoutEffect(() => drawFormula(element.current!, math, isBlock), [math, isBlock])
  return <span ref={element} className={clsx('ov-formula', isBlock && 'mod-block')} />
})
