import { useRef, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { readSessionState, SessionRefusal } from './SessionWindow.ts'

/** Runs one request of a view at a time: which one that is, and why the last one has failed. */
export function useSessionRequest<Name extends string>() {
  const [running, setRunning] = useState<Name>()
  const [failure, setFailure] = useState('')
  const isBusy = useRef(false)

  /** Tells whether the request has succeeded. */
  const run = async (name: Name, request: () => unknown): Promise<boolean> => {
    if (isBusy.current) return false
    isBusy.current = true
    setRunning(name)
    setFailure('')
    try {
      await request()
      return true
    } catch (error) {
      logService.warn(`useSessionRequest -> ${name}`, error)
      const reason = readSessionState().isReconnecting
        ? i18n.errors.login.unreachable
        : i18n.components.panels.ClassSession.failed
      setFailure((error instanceof SessionRefusal && error.message) || reason)
      return false
    } finally {
      isBusy.current = false
      setRunning(undefined)
    }
  }
  return { running, failure, run }
}
