/*
 * Holds the bubbles for written answers, drawn answers and the card of the poll itself. They pick
 * their parts from the bubble record and leave the drawing to shared components.
 */
import { Drawing } from '../../Drawing.tsx'
import { FittedCard } from '../../FittedCard.tsx'
import { QUESTION } from '../model/grid.ts'
import type { BubbleProps } from './Bubble.tsx'
import { BubbleNames, BubbleText } from './parts.tsx'

/**
 * Teachers' drawings use this size too.
 */
export const DRAWING_SIZE = { width: 224, height: 125 }

export function TextResponseBubble({ bubble, canvas, showNames }: BubbleProps) {
  return (
    <>
      <BubbleText text={bubble.value?.text ?? ''} onShowMore={() => canvas.openPanel('preview', bubble)} />
      {showNames && <BubbleNames names={bubble.students} />}
    </>
  )
}

export function CreativeResponseBubble({ bubble, showNames }: BubbleProps) {
  // Of several responses, the last id goes with the drawing.
  const { card, cardStyles, responseIds, students } = bubble
  return (
    <>
      <Drawing {...{ ...DRAWING_SIZE, card, cardStyles }} responseId={responseIds?.at(-1)} />
      {showNames && <BubbleNames names={students} />}
    </>
  )
}

export function PollCardBubble({ bubble: { card = {}, hasBars } }: BubbleProps) {
  // A missing card is drawn as an empty one, and the size depends on whether the poll has bars.
  return <FittedCard card={card} {...QUESTION[hasBars ? 'bars' : 'answers']} />
}
