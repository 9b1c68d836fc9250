import { useEffect, useRef, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { NET_CHECK } from '../constants/NET_CHECK.ts'
import { PingUtil } from '../services/PingUtil.ts'

export interface NetCheckProps {
  /** Hears true when the connection has become weak, and false when it is strong again. */
  onStrengthDidChange?: (isWeak: boolean) => unknown
  /** The connection is lost, which is told elsewhere. It is measured again as soon as it is back. */
  isLost?: boolean
}

/** Looks at the connection now and then, and shows itself while that is weak. */
export function NetCheck({ onStrengthDidChange, isLost }: NetCheckProps) {
  const [latency, setLatency] = useState<number>()
  const strength = latency === undefined ? 1 : PingUtil.calStrength(latency)
  const isWeak = strength <= NET_CHECK.THRESHOLD
  const hearer = useRef(onStrengthDidChange)
  const wasWeak = useRef(false)

  useEffect(() => {
    hearer.current = onStrengthDidChange
  }, [onStrengthDidChange])
  useEffect(() => {
    if (isWeak === wasWeak.current) return
    wasWeak.current = isWeak
    hearer.current?.(isWeak)
  }, [isWeak])
  useEffect(() => {
    if (isLost) return undefined
    let isGone = false
    const ping = () => void PingUtil.ping((measured) => !isGone && setLatency(measured))
    ping()
    const timer = setInterval(ping, pingPeriod())
    return () => {
      isGone = true
      clearInterval(timer)
    }
  }, [isLost])

  if (!isWeak) return null
  const color = strength > NET_CHECK.WARNING ? 'var(--ov-latency-middle)' : 'var(--ov-latency-bad)'
  return (
    <div className="net-check" style={{ color }}>
      <span className="net-check__badge" aria-hidden="true">
        <span className="p-icon-signal" />
        <span className="p-icon-signal" style={{ clipPath: `inset(0 ${100 * (1 - strength)}% 0 0)` }} />
      </span>
      {i18n.components.NetCheck.latency}: {latency} ms
    </div>
  )
}

/** Three to six minutes: the schools' many shells don't ask all at once. */
function pingPeriod(): number {
  return 60 * (3000 + Math.floor(Math.random() * 3001))
}
