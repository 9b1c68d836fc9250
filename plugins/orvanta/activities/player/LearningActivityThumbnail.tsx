import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { getGameIconUrl, getGameTypeTitle } from '../document/gameTypes.ts'
import type { LearningActivityDocument, LearningActivityRecord } from '../document/LearningActivity.ts'
import { LearningActivityCodec } from '../document/LearningActivityCodec.ts'
import { smallAddress } from '../document/pictureAddresses.ts'
import './thumbnail.css'

export interface LearningActivityThumbnailProps extends Partial<Size> {
  /** With the addresses of its pictures. */
  data: LearningActivityDocument
  /** It is one of many in a list, also of strangers' activities. */
  isListed?: boolean
}

/** An activity as a still: its own picture, else its background with the name and icon of its game. */
export function LearningActivityThumbnail({ data, width, height, isListed }: LearningActivityThumbnailProps) {
  const pictureId = data.thumbnailResource?.id
  const backgroundUrl =
    data.backgroundUrl ||
    (pictureId && LearningActivityCodec.imageUrlFromObjectId(pictureId)) ||
    LearningActivityCodec.getActivityBackgroundUrlImageUrlsAlreadyAdded(data)
  const size = width && height ? { width, height } : undefined
  return (
    <div
      className="learning-activity"
      style={{ ...size, backgroundImage: cssUrl(isListed ? smallAddress(backgroundUrl) : backgroundUrl) }}
    >
      {!pictureId && (
        <>
          <img className="icon" src={getGameIconUrl(data.type)} alt="" draggable={false} />
          <span className="learning-activity-title">{getGameTypeTitle(data.type)}</span>
        </>
      )}
    </div>
  )
}

export function StoredActivityThumbnail({
  activity,
}: {
  activity: LearningActivityRecord & { serverDomain?: string }
}) {
  return (
    <LearningActivityThumbnail
      data={LearningActivityCodec.decodeFromDBWithImageUrls(activity, activity.serverDomain)}
    />
  )
}
