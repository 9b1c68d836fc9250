// Kept for its names: nothing in the product uses this file.

import { type ReactNode, useEffect, useRef } from 'react'
import type { Size } from '#foundation/utils/geometry.ts'

export interface ResizerProps {
  /** The room for the child, by the window's size. */
  modifier?: (window: Size & { aspect: number }) => Size
  /** Its first element is measured once, as soon as it has a size. */
  children?: ReactNode
}

/** A burst of resizes is answered once, after its end. */
const CALM_MS = 100
const RETRY_MS = 300

/** Makes its child as large as fits into the window, and keeps the proportions. */
export function Resizer({ modifier = (window) => window, children }: ResizerProps) {
  const outer = useRef<HTMLDivElement>(null)
  const inner = useRef<HTMLDivElement>(null)
  const room = useRef(modifier)
  useEffect(() => {
    room.current = modifier
  })

  useEffect(() => {
    let natural: Size | undefined
    let timer: ReturnType<typeof setTimeout>
    const rescale = () => {
      if (!natural || !outer.current || !inner.current) return
      const { innerWidth: width, innerHeight: height } = window
      const scale = scaleToFit(natural, room.current({ width, height, aspect: width / height }))
      inner.current.style.transformOrigin = '0 0'
      inner.current.style.transform = `scale(${scale})`
      outer.current.style.width = `${Math.floor(natural.width * scale)}px`
      outer.current.style.height = `${Math.floor(natural.height * scale)}px`
    }
    const measure = () => {
      const { width = 0, height = 0 } = inner.current?.firstElementChild?.getBoundingClientRect() ?? {}
      if (width <= 0 || height <= 0) {
        timer = setTimeout(measure, RETRY_MS)
        return
      }
      natural = { width, height }
      rescale()
    }
    const handleResize = () => {
      if (!natural) return
      clearTimeout(timer)
      timer = setTimeout(rescale, CALM_MS)
    }
    measure()
    window.addEventListener('resize', handleResize)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('resize', handleResize)
    }
  }, [])

  return (
    <div ref={outer} className="resizer">
      <div ref={inner}>{children}</div>
    </div>
  )
}

/** A small child is made larger, too. */
const scaleToFit = (natural: Size, room: Size): number =>
  Math.min(room.width / natural.width, room.height / natural.height)
