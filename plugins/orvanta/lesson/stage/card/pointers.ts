import { useEffect, useEffectEvent, useState } from 'react'

const PRESSES = ['mousedown', 'touchstart']
const RELEASES = ['mouseup', 'touchend', 'touchcancel']
/** Of text, where a browser counts the wheel in lines. */
const LINE = 20
/** What may scroll by itself. A link or a film never does. */
const SCROLLING = '.ov-live-content:not(a, audio, video), [contenteditable=true]'

/** Whether a finger or the mouse is down anywhere on the page. */
export function usePressed(): boolean {
  const [isPressed, setPressed] = useState(false)
  useEffect(() => {
    const { signal, stop } = createListening()
    let release: ReturnType<typeof setTimeout> | undefined
    const handlePress = () => {
      clearTimeout(release)
      setPressed(true)
    }
    const handleRelease = (event: Event) => {
      const isDown = 'touches' in event && hasFingers(event as TouchEvent)
      // Whoever acts on the release still finds the page as it was.
      if (!isDown) release = setTimeout(() => setPressed(false))
    }
    // Before anybody acts on the press.
    for (const type of PRESSES) window.addEventListener(type, handlePress, { capture: true, signal })
    for (const type of RELEASES) window.addEventListener(type, handleRelease, { capture: true, signal })
    return () => {
      stop()
      clearTimeout(release)
    }
  }, [])
  return isPressed
}

/** Tells how far two fingers have moved together since the last time, in pixels, and on what the first one lies. */
export function useTwoFingers(onMove: (target: Element, dx: number, dy: number) => void): void {
  const handleMove = useEffectEvent(onMove)
  useEffect(() => {
    const { signal, stop } = createListening()
    let before: { x: number; y: number } | undefined
    const handleTouches = (event: TouchEvent) => {
      const [one, other] = [event.touches?.[0], event.touches?.[1]]
      const now =
        one && other ? { x: (one.clientX + other.clientX) / 2, y: (one.clientY + other.clientY) / 2 } : undefined
      if (event.type === 'touchmove' && before && now && one!.target instanceof Element)
        handleMove(one!.target, now.x - before.x, now.y - before.y)
      before = now
    }
    for (const type of ['touchstart', 'touchmove', 'touchend'] as const)
      window.addEventListener(type, handleTouches, { capture: true, passive: true, signal })
    return stop
  }, [])
}

/** Tells how far the wheel or a touchpad moves the view, in pixels, and over what. What scrolls by itself keeps its wheel. */
export function useWheel(onMove: (target: Element, dx: number, dy: number) => void): void {
  const handleMove = useEffectEvent(onMove)
  useEffect(() => {
    const { signal, stop } = createListening()
    const handleWheel = (event: WheelEvent) => {
      const { target, deltaMode } = event
      const isOwn = !(target instanceof Element) || target.closest(SCROLLING)
      if (isOwn || event.defaultPrevented || event.ctrlKey) return
      const unit = deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE : 1
      handleMove(target, -event.deltaX * unit, -event.deltaY * unit)
    }
    window.addEventListener('wheel', handleWheel, { passive: true, signal })
    return stop
  }, [])
}

const hasFingers = ({ touches }: TouchEvent) => touches?.length > 0

function createListening() {
  const listening = new AbortController()
  return { signal: listening.signal, stop: () => listening.abort() }
}
