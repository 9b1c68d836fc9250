import { Suspense } from 'react'
import { readAddress } from '#foundation/richText/addresses.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

const ThumbnailCard = lazyPart(() => import('#lesson/stage/card/ThumbnailCard.tsx'))

const SCHOOL_FILE = /^\/fundara\/resource\/downloadResourceFile\?resourceId=[\w-]+$/

/** A picture of the application, or what the school draws of its own file, whatever that holds. */
function findSmallPicture(background = ''): string | undefined {
  const address = readAddress(background)
  if (address.startsWith('images/')) return address
  const base = AppConfig.getMarketplaceUrl()
  const isOfSchool = address.startsWith(base) && SCHOOL_FILE.test(address.slice(base.length))
  return isOfSchool ? `${address}&resourceFileType=THUMBNAIL` : undefined
}

/**
 * A product's card in small. Its background stands at once; the code that draws components comes only for a card that has some, or
 * lies on a picture from elsewhere: anybody may publish one, and everybody's home page shows it.
 */
export function CardThumbnail({ model, height, width }: { model: NewCard; height: number; width: number }) {
  const { backgroundColor, backgroundImage, backgroundSize = '100% 100%' } = model.styles ?? {}
  const picture = findSmallPicture(backgroundImage)
  const style = { height, width, backgroundColor, backgroundImage: picture && cssUrl(picture), backgroundSize }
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
