import { useEffect, useEffectEvent, useState } from 'react'
import { ErrorLog } from '../utils/ErrorLog.ts'

export interface Loaded<Value> {
  value?: Value
  hasFailed?: boolean
  failure?: unknown
  /** What has come stays meanwhile, but a failure goes. */
  reload: () => void
}

/** What a view has to fetch before it can draw; fetched again when the key is another. Nothing until it has come. */
export function useLoaded<Value>(key: string | undefined, load: () => Promise<Value> | undefined): Loaded<Value> {
  const [result, setResult] = useState<Partial<Loaded<Value>> & { key?: string }>({})
  const [round, setRound] = useState(0)
  const start = useEffectEvent(load)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round fetches again
  useEffect(() => {
    let isCurrent = true
    start()?.then(
      (value) => isCurrent && setResult({ key, value }),
      (error) => {
        ErrorLog.error('useLoaded -> load', error)
        if (isCurrent) setResult({ key, hasFailed: true, failure: error })
      },
    )
    return () => {
      isCurrent = false
    }
  }, [key, round])
  const reload = () => {
    setResult((last) => (last.hasFailed ? {} : last))
    setRound((last) => last + 1)
  }
  return { ...(result.key === key ? result : {}), reload }
}
