/*
 * Draws a lesson card at a given pixel size in up to two stages. The box with the card's colour
 * and background needs no further code; a card with components loads ThumbnailCard and shows that
 * same box while it waits.
 */
import { Suspense } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { backgroundAddress } from '#lesson/stage/views/addresses.ts'

/**
 * Made once at module level: a lazy component made during drawing would be a new type each time,
 * and React would mount it afresh.
 */
const ThumbnailCard = lazyPart(() => import('#lesson/stage/card/ThumbnailCard.tsx'))

/** A product's card in small. Its background stands at once; the code that draws components comes only for a card that has some. */
export function CardThumbnail({ model, height, width }: { model: NewCard; height: number; width: number }) {
  const { backgroundColor, backgroundSize = '100% 100%' } = model.styles ?? {}
  const picture = backgroundAddress(model, AppConfig.getMarketplaceUrl())
  const style = { height, width, backgroundColor, backgroundImage: picture && cssUrl(picture), backgroundSize }
  const background = <div className="lesson-list-preview" style={style} />
  // A missing list and an empty one both end here, without loading the card code.
  if (!model.components?.length) return background
  return (
    <Suspense fallback={background}>
      <ThumbnailCard
        model={model}
        height={height}
        width={width}
        context="marketplace"
        urlPrefix={AppConfig.getMarketplaceUrl()}
      />
    </Suspense>
  )
}
