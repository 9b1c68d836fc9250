import { useCallback, useEffect, useRef } from 'react'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { askToDiscard } from './askToDiscard.ts'

/**
 * While something is unsaved, asks before the page is left or the tab closed; what is kept as a draft is asked about only
 * before the tab or its user goes. Gives back what ends that at once, for a form that leads on as soon as it has saved.
 */
export function useUnsaved(isDirty: boolean, isKept = false): () => void {
  const end = useRef<() => void>(undefined)
  useEffect(() => {
    if (!isDirty) return
    end.current = guardLeaving(() => true, isKept ? async () => true : askToDiscard, askToDiscard)
    return end.current
  }, [isDirty, isKept])
  return useCallback(() => end.current?.(), [])
}
