import { useEffect, useEffectEvent, useRef } from 'react'
import { HashState } from '../utils/HashState.ts'
import { AppRouter } from './AppRouter.ts'
import { useRoute } from './useRoute.ts'

/**
 * Names what a page shows in its address, and gives each its own place in the browser's history: Back and Forward lead
 * through them, and a reload comes back to the last one. The empty name is for what the page shows first.
 */
export function useAddressed(key: string, shown: string, show: (name: string) => void): void {
  useRoute()
  const addressed = String(HashState.get(key, true) ?? '')
  /** Whichever of the two differs from it has changed since. */
  const agreed = useRef('')
  const follow = useEffectEvent(show)
  useEffect(() => {
    const hasMoved = addressed !== agreed.current
    agreed.current = hasMoved ? addressed : shown
    if (addressed === shown) return
    if (hasMoved) follow(addressed)
    else AppRouter.navigate(HashState.formatState(key, shown))
  }, [key, addressed, shown])
}
