import { Suspense } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'

const ThumbnailCard = lazyPart(async () => ({
  default: (await import('#lesson/stage/card/ThumbnailCard.tsx')).ThumbnailCard,
}))

const HEIGHT = 72

/** The lesson's card that a section belongs to. It has its room before it is drawn, so that nothing moves then. */
export function SectionCard({ card }: { card: Card }) {
  const size = getCardSize(card)
  const width = Math.round((HEIGHT * size.width) / size.height)
  return (
    <div className="ab-row__thumbnail" style={{ minWidth: width, minHeight: HEIGHT }}>
      <Suspense>
        <ThumbnailCard model={card} width={width} height={HEIGHT} />
      </Suspense>
    </div>
  )
}
