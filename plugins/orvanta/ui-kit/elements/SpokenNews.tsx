import { useEffect, useEffectEvent, useState } from 'react'

/** A whole class joins or answers within seconds, and must not be read out one by one. */
const PAUSE = 4000

/** Tells a screen reader how something stands, whenever it has changed. */
export function SpokenNews({ text }: { text: string }) {
  const [said, setSaid] = useState('')
  const isNew = text !== '' && text !== said
  const say = useEffectEvent(() => setSaid(text))
  useEffect(() => {
    if (!isNew) return undefined
    const timer = setTimeout(say, PAUSE)
    return () => clearTimeout(timer)
  }, [isNew])
  return (
    <p className="ov-hidden-label" role="status">
      {said}
    </p>
  )
}
