/*
 * Shows a lesson's cover as a ready picture from the delivery network if the cover is published
 * there, else draws the card itself.
 */
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { CardThumbnail } from './CardThumbnail.tsx'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { useContentDelivery } from './useContentDelivery.ts'

/** A lesson by its cover card. */
export function LessonListPreview({ itemData, height = 170, width = 225 }: ListPreviewProps) {
  const { coverCard } = itemData
  const [usesNetwork, handleError] = useContentDelivery(coverCard?.isCDNPublished)
  if (usesNetwork) {
    const address = StorefrontService.getProductThumbCdnURL(itemData)
    return <img className="lesson-list-preview" style={{ height, width }} src={address} alt="" onError={handleError} />
  }
  // Also the way out when the network picture fails. A lesson without a cover gets an empty card,
  // which is a plain box.
  return <CardThumbnail model={coverCard ?? {}} height={height} width={width} />
}
