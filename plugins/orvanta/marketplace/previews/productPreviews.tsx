/*
 * Works out an address for the large preview of a marketplace product and hands it to a shared
 * drive viewer, one component for each kind of content. The item arrives as `itemData`; a wrapped
 * drive file, if there is one, sits in its `driveEntry`. Picture previews take the first address
 * that isn't empty, in a fixed order of preference, and draw it through `ProductPicture`. Where
 * the content-delivery network is used, `useContentDelivery` keeps the failure in state, so an
 * image error causes a second render with the next address. `fileIdOf` and `thumbnailOf` hold the
 * rules for finding the stored file and its thumbnail.
 */
import { useState } from 'react'
import { getMarketplaceActivityBackgroundUrl } from '#activities/document/pictureAddresses.ts'
import { LessonCards } from '#drive/previews/LessonCardPlayer.tsx'
import { ResourcePreview, VideoPreview } from '#drive/previews/mediaPreviews.tsx'
import { PageViewer } from '#drive/previews/PageViewer.tsx'
import type { PreviewProps } from '#drive/previews/PreviewItem.ts'
import { previewParts } from '#drive/previews/previewParts.ts'
import { fallbackPicture, pagesPath } from '#drive/services/fileAddresses.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { LessonCardPreviewerProps } from '#lesson/stage/previewer/LessonCardPreviewer.tsx'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import { fileAddress, snapshotAddress, thumbnailAddress } from '../storefront/resourceAddresses.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import type { ActivityMetadata, StoreItem } from '../storefront/StoreItemSchema.ts'
import { useContentDelivery } from './useContentDelivery.ts'

export { DriveAudioPreview as MarketplaceAudioPreview } from '#drive/previews/mediaPreviews.tsx'
export {
  DriveGraphCalculatorPreview,
  DriveSimulationPreview,
  DriveWebPagePreview,
} from '#drive/previews/webPreviews.tsx'

/**
 * A store item with optional extras for the previews. Each of them may be missing, so the
 * components need a fallback for it.
 */
export interface Product extends StoreItem {
  driveEntry?: Pick<StoreItem, 'external' | 'url' | 'objectId' | 'thumbnailPath'>
  convertedPages?: number
  activityType?: string
  theme?: string
  backgroundResourceId?: string
}

type Props = PreviewProps<Product>

export function MarketplaceResourcePackPreview({ itemData }: Props) {
  // For a published item the first render gives true and a handler; a picture error then gives
  // false and no handler. So a failing fallback picture can't start another round.
  const [usesNetwork, handleError] = useContentDelivery(itemData.cdnPublished)
  const own = thumbnailOf(itemData) ?? fallbackPicture('ResourcePack.png')
  return <ProductPicture src={usesNetwork ? StorefrontService.getProductCdnURL(itemData) : own} onError={handleError} />
}

export function MarketplaceImagePreview({ itemData }: Props) {
  const [usesNetwork, handleError] = useContentDelivery(itemData.cdnPublished)
  // The flag and the address are read from the same object, so that `external` describes the `url`
  // beside it.
  const { external, url } = itemData.driveEntry ?? itemData
  // After a network failure this becomes the thumbnail's address, and if that is empty too, `own`
  // below takes over.
  const picture = usesNetwork ? StorefrontService.getProductCdnURL(itemData) : itemData.thumbnailResourceUrl
  const own = external ? url || itemData.url : fileAddress(fileIdOf(itemData))
  return <ProductPicture src={picture || own} onError={handleError} />
}

export function MarketplaceNotebookPreview({ itemData }: Props) {
  // The drive entry is asked instead of the item, not after it: an entry without a thumbnail leads
  // straight to the stock picture.
  const own = thumbnailOf(itemData.driveEntry ?? itemData) ?? fallbackPicture('SmartNotebook.png')
  return <ProductPicture src={itemData.thumbnailResourceUrl || own} />
}

export function MarketplaceLearningPackPreview({ itemData }: Props) {
  return <ProductPicture src={itemData.thumbnailResourceUrl || fallbackPicture('LearningPack.png')} />
}

export function MarketplaceZipPreview({ itemData: { thumbnailResourceUrl } }: Props) {
  return (
    <ResourcePreview kind="zipfile">
      {thumbnailResourceUrl && <img src={thumbnailResourceUrl} alt="" />}
    </ResourcePreview>
  )
}

export function MarketplaceFallbackPreview({ itemData }: Props) {
  return <ProductPicture src={itemData.thumbnailResourceUrl || fallbackPicture('Unknown.png')} />
}

export function MarketplaceActivityPreview({ itemData }: Props) {
  const { activityType: type, thumbnailResourceUrl, theme, learningActivityMetadata, backgroundResourceId } = itemData
  // A value of another type, such as a string, counts as no metadata.
  const metadata: ActivityMetadata | undefined =
    typeof learningActivityMetadata === 'object' ? learningActivityMetadata : undefined
  // The product's own thumbnail wins; the activity's background is only looked up when there is
  // none.
  const backgroundUrl =
    thumbnailResourceUrl ||
    getMarketplaceActivityBackgroundUrl(theme, metadata, backgroundResourceId, AppConfig.getMarketplaceUrl())
  return (
    <ResourcePreview kind="activity">
      <Bundle load={previewParts.productActivityThumbnail} props={{ data: { ...itemData, type, backgroundUrl } }} />
    </ResourcePreview>
  )
}

export function MarketplaceVideoPreview({ itemData }: Props) {
  const url = itemData.url || itemData.driveEntry?.url || ''
  // An address that `findVideo` recognises is played as it stands, even if neither object is
  // flagged as external. Otherwise the video is read from the stored file.
  const isOutside = itemData.external || itemData.driveEntry?.external || findVideo(url)
  const address = isOutside ? url : fileAddress(fileIdOf(itemData))
  return <VideoPreview address={address} name={itemData.name} poster={itemData.thumbnailResourceUrl} />
}

/**
 * Used for snapshots and for every attempt after the first; the caller's class applies only while
 * the item's own `thumbnailPath` is on show.
 */
const FULL_HEIGHT = 'thumb-preview-height100'

/** Some pages can only be taken without their scripts; after that the frame stays empty. */
export function MarketplaceWebLinkPreview({ itemData, className = 'thumb-preview' }: Props & { className?: string }) {
  const { thumbnailPath, thumbnailResourceUrl, url, driveEntry } = itemData
  const [failures, setFailures] = useState(0)
  const page = url || driveEntry?.url
  // The number of failures is the index: 0 takes the thumbnail or the first snapshot, 1 the second
  // snapshot, and 2 lies past the end, which gives undefined and no image.
  const picture = [thumbnailPath || thumbnailResourceUrl || snapshotAddress(page, true), snapshotAddress(page, false)][
    failures
  ]
  return (
    <ResourcePreview kind="weblink">
      <div className={thumbnailPath && failures === 0 ? className : FULL_HEIGHT}>
        {picture && <img src={picture} alt="" onError={() => setFailures(failures + 1)} />}
      </div>
    </ResourcePreview>
  )
}

export function MarketplaceDocumentPreview({ itemData }: Props) {
  const basePageUrl = AppConfig.getMarketplaceUrl() + pagesPath(fileIdOf(itemData))
  return <PageViewer basePageUrl={basePageUrl} total={itemData.convertedPages ?? 0} />
}

/** The carousel of a lesson's cards. */
export function MarketplaceItemPreview({
  height = 500,
  width = 500,
  context = 'marketplace',
  ...props
}: LessonCardPreviewerProps) {
  // The three named values have been taken out of `props`, so the later spread can't overwrite
  // them. Their defaults replace only undefined.
  return <LessonCards {...{ height, width, context }} {...props} />
}

/**
 * An empty address is turned into undefined, so that React leaves the `src` attribute out.
 */
function ProductPicture({ src, onError }: { src?: string; onError?: () => void }) {
  return (
    <ResourcePreview kind="image">
      <img src={src || undefined} alt="" onError={onError} />
    </ResourcePreview>
  )
}

/**
 * Empty ids are passed over: with an `objectId` of '' and 'f7' in the drive entry, the result is
 * 'f7'. The product's own id is the last resort.
 */
const fileIdOf = ({ objectId, driveEntry, id }: Product) => objectId || driveEntry?.objectId || id

/**
 * Gives undefined without a `thumbnailPath`, which lets the `??` of the callers reach the stock
 * picture. For a stored file the path only shows that a thumbnail exists, and the address is built
 * from `objectId`; for an outside one the path is the address.
 */
function thumbnailOf({ thumbnailPath, external, objectId }: NonNullable<Product['driveEntry']>): string | undefined {
  if (!thumbnailPath) return undefined
  return external ? thumbnailPath : thumbnailAddress(objectId)
}
