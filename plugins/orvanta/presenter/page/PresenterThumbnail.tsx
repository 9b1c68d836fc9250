/*
 * Works out one size for a card and gives it to both the placeholder and the drawing, so the space
 * stays the same whether the card is drawn or not.
 */
import { memo, Suspense } from 'react'
import { isPollCard, isSegmentCard } from '#lesson/model/cardKinds.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { guests } from '#lesson/stage/card/guests.ts'
import { PresenterThumbnailCard } from '#lesson/stage/card/renderers/plainRenderers.ts'
import { VisibilityPlaceholder } from '#ui-kit/elements/states/VisibilityPlaceholder.tsx'

/** A card in small, drawn only while it is on the screen. */
export const PresenterThumbnail = memo(function PresenterThumbnail({ card }: { card: Card }) {
  const scale = PresenterThumbnailCard.getScaleToFit(card, 1000, isSegmentCard(card) ? 85 : 75)
  const { width, height } = getCardSize(card)
  // At a scale of 0.1, a card of 960 by 540 takes 96 by 54.
  const size = { width: width * scale, height: height * scale }
  // May be undefined for a poll card; its space then stays empty.
  const Thumbnail = isPollCard(card) ? guests.PollingThumbnailCard : PresenterThumbnailCard
  return (
    <VisibilityPlaceholder {...size}>
      <Suspense>{Thumbnail && <Thumbnail model={card} {...size} />}</Suspense>
    </VisibilityPlaceholder>
  )
})
