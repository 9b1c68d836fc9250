import clsx from 'clsx'
import { type ReactNode, useEffect, useRef, useState } from 'react'

const SLIDE_TIME = 200

/** A view that slides over the one beside it, takes the focus, and stays drawn while it leaves. */
export function SlideOver({ isShown, label, children }: { isShown: boolean; label?: string; children: ReactNode }) {
  const [lingers, setLingers] = useState(isShown)
  const view = useRef<HTMLElement>(null)
  useEffect(() => {
    if (isShown) {
      setLingers(true)
      view.current?.focus({ preventScroll: true })
      return undefined
    }
    const timer = setTimeout(setLingers, SLIDE_TIME, false)
    return () => clearTimeout(timer)
  }, [isShown])
  if (!isShown && !lingers) return null
  return (
    <section
      ref={view}
      className={clsx('ov-ocm-slide', isShown ? 'animate-enter' : 'animate-leave')}
      aria-label={label}
      tabIndex={-1}
      inert={!isShown}
    >
      {children}
    </section>
  )
}
