import './drawing.css'
import { useEffect, useRef, useState } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import type { CardStyles, NewCard } from '#lesson/model/Lesson.ts'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import { FittedCard } from './FittedCard.tsx'
import { readDrawing } from './service/readDrawing.ts'

/** Milliseconds until a drawing that couldn't be read is asked for again. */
const PATIENCE = 5000

interface DrawingProps extends UnreadDrawingProps {
  /** None while a long drawing hasn't been read. */
  card?: NewCard
}

/** What a student has drawn. A long one is read once it is looked at. */
export function Drawing({ card, cardStyles, responseId, ...room }: DrawingProps) {
  return card ? <FittedCard card={card} {...room} /> : <UnreadDrawing {...{ cardStyles, responseId, ...room }} />
}

interface UnreadDrawingProps extends Size {
  /** Of the question, on whose card it was made. */
  cardStyles?: CardStyles
  responseId?: string
}

function UnreadDrawing({ cardStyles, responseId = '', ...room }: UnreadDrawingProps) {
  const element = useRef<HTMLDivElement>(null)
  const isInView = useInView(element)
  const [tries, setTries] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try reads it again
  useEffect(() => {
    if (!isInView) return
    let isWanted = true
    let timer = 0
    readDrawing(responseId, () => isWanted).catch((reason) => {
      ErrorLog.warn('Drawing -> readDrawing', reason)
      if (isWanted) timer = window.setTimeout(() => setTries((count) => count + 1), PATIENCE)
    })
    return () => {
      isWanted = false
      clearTimeout(timer)
    }
  }, [isInView, responseId, tries])
  const { width, height } = getCardSize({ styles: cardStyles })
  const size = getCardDisplaySize(room, width / height)
  return <div ref={element} className="ov-unread-drawing p-icon-pen-scribble" style={size} data-unfinished />
}
