import type { TouchEvent } from 'react'
import { host } from '../../host.ts'

let isDragging = false

/** A finger drags the wheel by its button too, for the rim around that is thinner than a finger. */
export function handleWheelTouchMove({ target }: TouchEvent): void {
  if (isDragging || !(target instanceof Element && target.closest('.no-drag'))) return
  isDragging = true
  host.startDrag()
  const end = () => {
    isDragging = false
  }
  addEventListener('touchend', end, { once: true })
  addEventListener('touchcancel', end, { once: true })
}
