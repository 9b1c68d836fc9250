import { useRef, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { readSessionState, SessionRefusal } from './SessionWindow.ts'

/** Runs one request of a view at a time: which one that is, and why the last one has failed. */
export function useSessionRequest<Name extends string>() {
  const [running, setRunning] = useState<Name>()
  const [failure, setFailure] = useState('')
  const isBusy = useRef(false)

  /** Resolves with the reason if the request has failed. */
  const run = async (name: Name, request: () => unknown): Promise<string | undefined> => {
    if (isBusy.current) return undefined
    isBusy.current = true
    setRunning(name)
    setFailure('')
    try {
      await request()
      return undefined
    } catch (error) {
      logService.warn(`useSessionRequest -> ${name}`, error)
      const reason = explain(error)
      setFailure(reason)
      return reason
    } finally {
      isBusy.current = false
      setRunning(undefined)
    }
  }
  return { running, failure, run }
}

function explain(error: unknown): string {
  if (error instanceof SessionRefusal && error.message) return error.message
  return readSessionState().isReconnecting ? i18n.errors.login.unreachable : i18n.components.panels.ClassSession.failed
}
