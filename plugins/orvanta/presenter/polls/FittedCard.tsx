import { memo } from 'react'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import { getCardDisplaySize } from '#lesson/model/getCardDisplaySize.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { ThumbnailCard } from '#lesson/stage/card/ThumbnailCard.tsx'

/** A picture of a card in its own shape, as large as the room allows. */
export const FittedCard = memo(function FittedCard({ card, ...room }: Size & { card: NewCard }) {
  const { width, height } = getCardSize(card)
  return <ThumbnailCard model={card} {...getCardDisplaySize(room, width / height)} />
})
