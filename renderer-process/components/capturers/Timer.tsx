import { useEffect, useState } from 'react'
import { host } from '../../host.ts'

/** The clock of a running recording. */
export function Timer() {
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    host.on('recording-tick', setSeconds)
    host.send('recording-timer')
    return () => host.off('recording-tick', setSeconds)
  }, [])
  return <b className="wheel-timer">{new Date(seconds * 1000).toISOString().slice(11, 19)}</b>
}
