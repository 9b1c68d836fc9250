import { useEffect, useEffectEvent, useState } from 'react'
import { ErrorLog } from '../utils/ErrorLog.ts'

/** What a view has to fetch before it can draw; fetched again when the key is another. Nothing until it has come. */
export function useLoaded<Value>(
  key: string | undefined,
  load: () => Promise<Value> | undefined,
): { value?: Value; hasFailed?: boolean } {
  const [result, setResult] = useState<{ key?: string; value?: Value; hasFailed?: boolean }>({})
  const start = useEffectEvent(load)
  useEffect(() => {
    let isCurrent = true
    start()?.then(
      (value) => isCurrent && setResult({ key, value }),
      (error) => {
        ErrorLog.error('useLoaded -> load', error)
        if (isCurrent) setResult({ key, hasFailed: true })
      },
    )
    return () => {
      isCurrent = false
    }
  }, [key])
  return result.key === key ? result : {}
}
