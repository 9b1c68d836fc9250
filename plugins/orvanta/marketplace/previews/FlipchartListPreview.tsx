import { useState } from 'react'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { generateColorFromId } from './generateColorFromId.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { Picture } from './Picture.tsx'
import { useContentDelivery } from './useContentDelivery.ts'

const CLASS = 'flipchart-list-preview'

/** A flipchart by its first page, or as a box in a colour of its own while there is none. */
export function FlipchartListPreview({ itemData }: ListPreviewProps) {
  const { id, objectId, thumbnailPath, thumbnailResourceUrl, cdnPublished } = itemData
  const [usesNetwork, handleError] = useContentDelivery(cdnPublished)
  // Pages change under the same address. Each drawing with a time of its own would fetch the picture again.
  const [openedAt] = useState(Date.now)
  const base = AppConfig.getMarketplaceUrl()
  const hasPages = thumbnailPath && !thumbnailPath.includes('.null') && (objectId || id || thumbnailResourceUrl)
  if (!base || !hasPages) {
    return <div className={`list-preview ${CLASS}`} style={{ borderColor: generateColorFromId(id, 0.4) }} />
  }
  const picture = usesNetwork ? StorefrontService.getProductThumbCdnURL(itemData) : thumbnailResourceUrl
  const query = `resourceId=${objectId || id}&pageNumber=1&t=${openedAt}`
  const address = picture || `${base}/fundara/resource/downloadResourcePage?${query}`
  return <Picture className={CLASS} src={address} onError={handleError} />
}
