import { Suspense } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

const ThumbnailCard = lazyPart(() => import('#lesson/stage/card/ThumbnailCard.tsx'))

/** A picture of the application, or a file of the school. */
const KNOWN =
  /^url\(["']?(images\/[^"'()]+|[^"'()]+\/fundara\/resource\/downloadResourceFile\?resourceId=[\w-]+)["']?\)$/

/**
 * A product's card in small. Its background stands at once; the code that draws components comes only for a card that has some, or
 * lies on a picture from elsewhere: anybody may publish one, and everybody's home page shows it.
 */
export function CardThumbnail({ model, height, width }: { model: NewCard; height: number; width: number }) {
  const { backgroundColor, backgroundImage, backgroundSize = '100% 100%' } = model.styles ?? {}
  const [, known] = KNOWN.exec(backgroundImage ?? '') ?? []
  // The school draws its own files small, whatever they hold.
  const picture = known && cssUrl(known.startsWith('images/') ? known : `${known}&resourceFileType=THUMBNAIL`)
  const style = { height, width, backgroundColor, backgroundImage: picture, backgroundSize }
  const background = <div className="lesson-list-preview" style={style} />
  if (!model.components?.length && (picture || !backgroundImage)) return background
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
