/*
 * Holds the list thumbnails that need little more than an address. They differ in what happens
 * without one: some draw an empty frame, others a picture that ships with the application. Only
 * the resource pack tries the delivery network first and falls back to another address on an
 * error.
 */
import { fallbackPicture } from '#drive/services/fileAddresses.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { thumbnailAddress } from '../storefront/resourceAddresses.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { BackgroundPicture, Picture } from './Picture.tsx'
import { useContentDelivery } from './useContentDelivery.ts'

/** Thumbnails that show the picture that the author chose. */

export function AssessmentListPreview({ itemData }: ListPreviewProps) {
  return <BackgroundPicture className="assessment-list-preview" src={itemData.thumbnailResourceUrl} />
}

export function ActivityImageListPreview({ itemData }: ListPreviewProps) {
  return <ChosenPicture className="activity-list-preview" src={itemData.thumbnailResourceUrl} />
}

/**
 * Also the registry's choice for items with only a cover and for types without a thumbnail of
 * their own.
 */
export function WebPageImageListPreview({ itemData }: ListPreviewProps) {
  return <ChosenPicture className="webpage-list-preview" src={itemData.thumbnailResourceUrl} />
}

export function LearningPackListPreview({ itemData }: ListPreviewProps) {
  return <ChosenPicture className="learningpack-list-preview large-icon-preview" src={itemData.thumbnailResourceUrl} />
}

export function SmartNotebookListPreview({ itemData }: ListPreviewProps) {
  // An empty address counts as none, so the shipped picture steps in for it too.
  const address = itemData.thumbnailResourceUrl || fallbackPicture('SmartNotebook.png')
  return <Picture className="smart-notebook-list-preview" src={address} />
}

export function ResourcePackListPreview({ itemData }: ListPreviewProps) {
  const { objectId = '', thumbnailPath, external, cdnPublished } = itemData
  // The network address is built from `thumbnailPath`, so being published isn't enough without
  // one.
  const [usesNetwork, handleError] = useContentDelivery(cdnPublished && Boolean(thumbnailPath))
  const className = 'resource-pack-list-preview large-icon-preview'
  // Stands after the hook, because React needs the same hooks in the same order at each drawing.
  if (!thumbnailPath) return <Picture className={className} src={fallbackPicture('ResourcePack.png')} />
  // For an external item the path is itself the full address; a stored one is asked for by its
  // object id.
  const own = external ? thumbnailPath : thumbnailAddress(objectId)
  const address = usesNetwork ? AppConfig.getProductThumbCdnURL({ objectId, thumbnailPath }) : own
  return <Picture className={className} src={address} onError={handleError} />
}

/**
 * Without an address it draws the frame alone, with no image element in it.
 */
function ChosenPicture({ className, src }: { className: string; src?: string }) {
  return src ? <Picture className={className} src={src} /> : <div className={`list-preview ${className}`} />
}
