import './drawing.css'
import { useEffect, useRef, useState } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import type { CardStyles, NewCard } from '#lesson/model/Lesson.ts'
import { drawInTurn } from '#lesson/stage/card/drawInTurn.ts'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import { FittedCard } from './FittedCard.tsx'
import { readDrawing } from './service/readDrawing.ts'

/** Milliseconds until a drawing that couldn't be read is asked for again. */
const PATIENCE = 5000

interface DrawingProps extends Size {
  /** None while a long drawing hasn't been read. */
  card?: NewCard
  /** Of the question, on whose card it was made. */
  cardStyles?: CardStyles
  responseId?: string
}

/** What a student has drawn. Each is drawn in its turn, also for paper, and a long one is read once it is looked at. */
export function Drawing({ card, cardStyles, responseId = '', ...room }: DrawingProps) {
  const [hasTurn, setTurn] = useState(false)
  if (!card || !hasTurn) return <WaitingDrawing {...{ ...room, card, cardStyles, responseId }} onTurn={setTurn} />
  return <FittedCard card={card} {...room} />
}

interface WaitingDrawingProps extends DrawingProps {
  responseId: string
  onTurn(hasTurn: boolean): void
}

function WaitingDrawing({ card, cardStyles, responseId, onTurn, ...room }: WaitingDrawingProps) {
  const element = useRef<HTMLDivElement>(null)
  const isInView = useInView(element)
  const isRead = card !== undefined
  const [tries, setTries] = useState(0)
  useEffect(() => (isRead ? drawInTurn(() => onTurn(true)) : undefined), [isRead, onTurn])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try reads it again
  useEffect(() => {
    if (!isInView || isRead) return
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
  }, [isInView, isRead, responseId, tries])
  const { width, height } = getCardSize(card ?? { styles: cardStyles })
  const size = getCardDisplaySize(room, width / height)
  return <div ref={element} className="ov-unread-drawing p-icon-pen-scribble" style={size} data-unfinished />
}
