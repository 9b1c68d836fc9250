import clsx from 'clsx'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { cover } from './cover.ts'

/** How long a transition lasts; the style sheets take as long. */
export const TRANSITION_TIMEOUT = 500

export interface TransitionProps {
  /** The style sheets know it by `NAME-appear` and `NAME-leave`. */
  name: string
  wrapperCls?: string
  /** The child lies over its surroundings. */
  covers?: boolean
  /** Nothing lets go slowly of what was there. */
  children?: ReactNode
}

/** Lets its child appear when it is first shown, and stay for the time that it takes to leave. */
export function Transition({ name, wrapperCls, covers = false, children }: TransitionProps) {
  const isShown = Boolean(children)
  const [last, setLast] = useState(children)
  const wrapper = useRef<HTMLDivElement>(null)
  if (isShown && last !== children) setLast(children)
  useEffect(() => {
    if (isShown) return
    const timer = setTimeout(() => setLast(null), TRANSITION_TIMEOUT)
    return () => clearTimeout(timer)
  }, [isShown])
  useEffect(() => {
    if (covers && isShown && wrapper.current) return cover(wrapper.current)
  }, [covers, isShown])
  const child = isShown ? children : last
  if (!child) return null
  return (
    <div ref={wrapper} className={clsx('rcsstg', `${name}-${isShown ? 'appear' : 'leave'}`, wrapperCls)}>
      {child}
    </div>
  )
}
