import { FittedCard } from '../../FittedCard.tsx'
import type { BubbleProps } from './Bubble.tsx'
import { BubbleNames, BubbleText } from './parts.tsx'

export const DRAWING_SIZE = { width: 224, height: 125 }

export function TextResponseBubble({ bubble, canvas, showNames }: BubbleProps) {
  return (
    <>
      <BubbleText text={bubble.value?.text ?? ''} onShowMore={() => canvas.openPanel('preview', bubble)} />
      {showNames && <BubbleNames names={bubble.students} />}
    </>
  )
}

export function CreativeResponseBubble({ bubble: { card = {}, students }, showNames }: BubbleProps) {
  return (
    <>
      <FittedCard card={card} {...DRAWING_SIZE} />
      {showNames && <BubbleNames names={students} />}
    </>
  )
}

export function PollCardBubble({ bubble: { card = {} } }: BubbleProps) {
  return <FittedCard card={card} width={275} height={168} />
}
