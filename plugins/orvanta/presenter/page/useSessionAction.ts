import { useEffect, useRef, useState } from 'react'
import { showSessionFailure } from '../session/sessionFailures.ts'

const MARK_TIME = 600

/** Runs one action of a session at a time, and gives each one's button its spinner and its done mark. */
export function useSessionAction<Name extends string>() {
  const [action, setAction] = useState<{ name: Name; isDone?: boolean }>()
  const newest = useRef<object>(undefined)
  useEffect(() => {
    const timer = action?.isDone ? setTimeout(() => setAction(undefined), MARK_TIME) : undefined
    return () => clearTimeout(timer)
  }, [action])

  /** A failure is told, and leaves no mark. */
  async function run(name: Name, work: () => unknown): Promise<void> {
    if (action?.name === name && !action.isDone) return
    const own = { name }
    newest.current = own
    setAction(own)
    try {
      await work()
      if (newest.current === own) setAction({ name, isDone: true })
    } catch (reason) {
      showSessionFailure(reason)
      if (newest.current === own) setAction(undefined)
    }
  }

  const marks = (name: Name) => ({
    isLoading: action?.name === name,
    isLoadingSuccess: action?.name === name && action.isDone,
  })
  return { running: action?.name, run, marks }
}
