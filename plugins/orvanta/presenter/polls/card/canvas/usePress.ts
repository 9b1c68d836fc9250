import { useEffect, useRef } from 'react'
import type { Point } from '#lesson/model/Component.ts'
import {
  createPointerEvents,
  isPrimaryPress,
  isTouchEvent,
  type PointerRecord,
} from '#lesson/stage/controls/createPointerEvents.ts'
import { followPointer } from '#lesson/stage/controls/followPointer.ts'

/** What becomes of one press. Places and ways are those on the screen. */
export interface Press {
  onMove?(shift: Point, place: Point): void
  /** After a drag; without a place when the system has broken it off. */
  onEnd?(place?: Point): void
  onTap?(place: Point): void
  onDoubleTap?(place: Point): void
}

const TAP_REACH = 8
const DOUBLE_TAP = { time: 450, reach: 32 }

/**
 * Handlers that tell drags, taps and double taps apart, for the mouse, a finger and a board's pen alike. `begin` is
 * asked at every press, and answers nothing for one that isn't its own.
 */
export function usePress(begin: (target: Element) => Press | undefined) {
  const lastTap = useRef<Point & { time: number }>(undefined)
  const stopFollowing = useRef<() => void>(undefined)
  useEffect(() => () => stopFollowing.current?.(), [])

  function tap(press: Press, place: Point, { timeStamp: time, detail }: Event & { detail?: number }): void {
    const last = lastTap.current
    // A mouse counts its clicks at the speed that its user has set.
    const isQuick = last && (detail === 2 || time - last.time < DOUBLE_TAP.time)
    const isSecond = isQuick && lengthOf(shiftOf(last, place)) < DOUBLE_TAP.reach
    lastTap.current = isSecond ? undefined : { ...place, time }
    if (isSecond) press.onDoubleTap?.(place)
    else press.onTap?.(place)
  }

  function onPointerDown(down: PointerRecord): void {
    const press = isPrimaryPress(down.event) && !stopFollowing.current && begin(down.event.target as Element)
    if (!press) return
    const start = placeOf(down)
    let hasMoved = false
    stopFollowing.current = followPointer(down, {
      onMove(record) {
        const shift = shiftOf(start, placeOf(record))
        hasMoved ||= lengthOf(shift) > TAP_REACH
        if (hasMoved) press.onMove?.(shift, placeOf(record))
      },
      onRelease(record) {
        stopFollowing.current = undefined
        // The browser would play a tap once more as a click of the mouse.
        if (isTouchEvent(record.event) && record.event.cancelable) record.event.preventDefault()
        if (hasMoved) press.onEnd?.(placeOf(record))
        else tap(press, start, record.event)
      },
      onCancel() {
        stopFollowing.current = undefined
        if (hasMoved) press.onEnd?.()
      },
    })
  }

  return createPointerEvents({ onPointerDown })
}

const placeOf = ({ pointer }: PointerRecord): Point => ({ x: pointer.clientX, y: pointer.clientY })
const shiftOf = (from: Point, to: Point): Point => ({ x: to.x - from.x, y: to.y - from.y })
const lengthOf = ({ x, y }: Point): number => Math.hypot(x, y)
