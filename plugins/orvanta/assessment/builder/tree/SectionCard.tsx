import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { ThumbnailCard } from '#lesson/stage/card/ThumbnailCard.tsx'

const HEIGHT = 72

/** The lesson's card that a section belongs to. */
export default function SectionCard({ card }: { card: Card }) {
  const { width, height } = getCardSize(card)
  return (
    <div className="ab-row__thumbnail">
      <ThumbnailCard model={card} width={Math.round((HEIGHT * width) / height)} height={HEIGHT} />
    </div>
  )
}
