import { useEffect, useEffectEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { countOptions, sayColumns } from '../service/countAnswers.ts'
import type { PollRecord } from '../service/PollRecord.ts'

/** A whole class answers within seconds, and must not be read out one by one. */
const PAUSE = 4000

/** Tells a screen reader how a running poll stands, whenever answers have come. */
export function PollNews({ poll }: { poll: PollRecord }) {
  const count = poll.responses?.length ?? 0
  const news = poll.activityOptions?.length
    ? sayColumns(countOptions(poll))
    : stringFormat(lang.presenter.pollCanvas.answersSoFar, count)
  const [said, setSaid] = useState('')
  const isNew = count > 0 && news !== said
  const say = useEffectEvent(() => setSaid(news))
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
