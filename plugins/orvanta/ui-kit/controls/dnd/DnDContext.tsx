import { type ComponentType, useEffect } from 'react'
import { enableTouchDragging } from './touchDragging.ts'

/** The root component of a page part in which things are dragged, by mouse and by finger. */
export function DnDContext<P extends object>(Root: ComponentType<P>): ComponentType<P> {
  return function DnDRoot(props: P) {
    return (
      <>
        <TouchDragging />
        <Root {...props} />
      </>
    )
  }
}

function TouchDragging() {
  useEffect(enableTouchDragging, [])
  return null
}
