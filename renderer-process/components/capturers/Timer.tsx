/*
 * Shows a recording's time as the host tells it, without counting itself.
 */
import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { host } from '../../host.ts'

/** The clock of a recording. */
export function Timer({ isRunning }: { isRunning?: boolean }) {
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    host.on('recording-tick', setSeconds)
    host.send('recording-timer')
    return () => host.off('recording-tick', setSeconds)
  }, [])
  // 3725 seconds become 1970-01-01T01:02:05.000Z, from which 01:02:05 is cut.
  const time = new Date(seconds * 1000).toISOString().slice(11, 19)
  return <b className={clsx('wheel-timer', isRunning && 'mod-running')}>{time}</b>
}
