/*
 * Draws the small list thumbnails of documents, images and videos. Each component asks
 * `useContentDelivery` whether to start with the network's picture and passes the returned handler
 * to the image. When that picture fails, the hook's state changes and the next render picks an
 * address from the item itself.
 */
import { fileAddress, thumbnailAddress } from '../storefront/resourceAddresses.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { BackgroundPicture, Picture } from './Picture.tsx'
import { useContentDelivery } from './useContentDelivery.ts'

/** Thumbnails of stored files, whose pictures may come from the content-delivery network. */

export function DocumentListPreview({ itemData }: ListPreviewProps) {
  const [usesNetwork, handleError] = useContentDelivery(itemData.cdnPublished)
  const picture = usesNetwork ? StorefrontService.getProductThumbCdnURL(itemData) : itemData.thumbnailResourceUrl
  const address = picture || thumbnailAddress(itemData.objectId)
  return <BackgroundPicture className="document-list-preview" src={address} onError={handleError} />
}

export function ImageListPreview({ itemData }: ListPreviewProps) {
  const { external, thumbnailPath, thumbnailResourceUrl, url, objectId } = itemData
  const [usesNetwork, handleError] = useContentDelivery(itemData.cdnPublished)
  const picture = usesNetwork ? StorefrontService.getProductThumbCdnURL(itemData) : thumbnailResourceUrl
  // An outside image has no stored file to address, so its thumbnail or its own `url` is used; a
  // stored one is shown from the file itself.
  const address = picture || (external ? thumbnailPath || url : fileAddress(objectId))
  return <Picture className="image-list-preview" src={address} onError={handleError} />
}

export function VideoListPreview({ itemData }: ListPreviewProps) {
  const { external, thumbnailPath, objectId } = itemData
  const [usesNetwork, handleError] = useContentDelivery(itemData.cdnPublished)
  const className = 'video-list-preview'
  // A failed network picture makes the next render skip this branch, so the video changes from a
  // background picture to a plain image. That image has no handler, as nothing further is tried.
  if (usesNetwork) {
    const address = StorefrontService.getProductThumbCdnURL(itemData)
    return <BackgroundPicture className={className} src={address} onError={handleError} />
  }
  const address = external ? thumbnailPath : thumbnailAddress(objectId)
  return <img className={`list-preview ${className}`} src={address || undefined} alt="" />
}
