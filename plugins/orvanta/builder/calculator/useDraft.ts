import { useEffect, useRef, useState } from 'react'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'

export interface Draft<Value> {
  /** The newest value, also before it is drawn. Nothing while all is stored. */
  readonly value: Value | undefined
  set(value: Value): void
  /** Hands it over. That also happens when the stage asks for what is pending, and when the card goes. */
  commit(): void
}

/** What a gesture or an entry has made so far, which becomes one step of the lesson at its end. */
export function useDraft<Value>(onCommit: (value: Value) => void): Draft<Value> {
  const latest = useRef(onCommit)
  latest.current = onCommit
  const [, show] = useState<Value>()
  const [draft] = useState(() => {
    const own = {
      value: undefined as Value | undefined,
      set(value?: Value) {
        own.value = value
        show(value)
      },
      commit() {
        const { value } = own
        if (value === undefined) return
        own.set(undefined)
        latest.current(value)
      },
    }
    return own
  })
  useEffect(() => {
    const unregister = registerPendingChanges(draft.commit)
    return () => {
      unregister()
      draft.commit()
    }
  }, [draft])
  return draft
}
