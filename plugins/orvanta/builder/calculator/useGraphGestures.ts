import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { debounce } from '#foundation/events/debounce.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { followPointer } from '#lesson/stage/controls/followPointer.ts'
import { useSurfacePresses } from '#lesson/stage/controls/useSurfacePresses.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import { SAME_CONTACT } from '#lesson/stage/ink/listenToPens.ts'
import { type GraphView, moveView } from './graphView.ts'
import type { Draft } from './useDraft.ts'

/** A wheel that has rested for this many milliseconds has ended its gesture. */
const WHEEL_PAUSE = 400

/** One pointer pans the graph; two fingers and the wheel also zoom it. */
export function useGraphGestures(
  surface: RefObject<Element | null>,
  size: Size,
  stored: GraphView,
  draft: Draft<GraphView>,
): void {
  const pointers = useRef(new Map<number, Point>()).current

  /** The card may be shown at any scale. */
  function measure(): (place: { clientX: number; clientY: number }) => Point {
    const { left, top, width } = surface.current!.getBoundingClientRect()
    const scale = width / size.width || 1
    return ({ clientX, clientY }) => ({ x: (clientX - left) / scale, y: (clientY - top) / scale })
  }

  const move = (from: Point, to: Point, factor: number) =>
    draft.set(moveView(draft.value ?? stored, size, from, to, factor))

  useSurfacePresses(surface, (press) => {
    const { identifier } = press
    const pointAt = measure()
    const start = pointAt(press.pointer)
    if ([...pointers.values()].some(({ x, y }) => Math.hypot(x - start.x, y - start.y) < SAME_CONTACT)) return
    const end = () => pointers.delete(identifier) && pointers.size === 0 && draft.commit()
    pointers.set(identifier, start)
    followPointer(press, {
      onMove({ pointer }) {
        const before = graspOf(pointers)
        const after = graspOf(pointers.set(identifier, pointAt(pointer)))
        move(before, after, before.spread && after.spread ? after.spread / before.spread : 1)
      },
      onRelease: end,
      onCancel: end,
    })
  })

  const handleWheel = useEffectEvent((event: WheelEvent) => {
    const at = measure()(event)
    const pixels = event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : 30)
    event.preventDefault()
    // A touchpad's pinch comes as a wheel with the control key, in much smaller steps.
    move(at, at, Math.exp(-Math.max(-0.5, Math.min(0.5, pixels * (event.ctrlKey ? 0.01 : 0.002)))))
  })

  useEffect(() => {
    const listening = new AbortController()
    const options = { passive: false, signal: listening.signal }
    surface.current?.addEventListener('wheel', (event) => handleWheel(event as WheelEvent), options)
    surface.current?.addEventListener('wheel', debounce(draft.commit, WHEEL_PAUSE), options)
    return () => listening.abort()
  }, [surface, draft])
}

/** The middle between the first two pointers, and how far they are apart. */
function graspOf(pointers: Map<number, Point>): Point & { spread: number } {
  const [first = { x: 0, y: 0 }, second = first] = pointers.values()
  return {
    x: (first.x + second.x) / 2,
    y: (first.y + second.y) / 2,
    spread: Math.hypot(first.x - second.x, first.y - second.y),
  }
}
