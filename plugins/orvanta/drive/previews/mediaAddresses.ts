/*
 * Works out from an item's fields where its picture, sound, video or widget is found. The order of
 * the tests matters: an address that came with the item is generally preferred, and a download
 * path built from its id is the last resort for images, sounds and videos.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { downloadPath, fallbackPicture, thumbnailPath } from '../services/fileAddresses.ts'
import type { PreviewItem } from './PreviewItem.ts'

export const isFromOtherSchool = ({ sourceType }: PreviewItem): boolean =>
  sourceType === SOURCE_TYPES.TENANT_COMMUNITY || sourceType === SOURCE_TYPES.USER_REPO

export function imageAddress(item: PreviewItem): string | undefined {
  // An address opened by a subscription goes before the tests on where the item comes from.
  if (item.subscriptionURL) return item.subscriptionURL
  if (item.source || item.external || item.relativeExternal) return item.formattedURL || item.url
  // An item of these sources has no download path built for it, so without `formattedURL` the
  // result is undefined.
  return isFromOtherSchool(item) ? item.formattedURL : Environment.url + downloadPath(item.objectId || item.id)
}

export function audioAddress(item: PreviewItem, context: string): string | undefined {
  if (item.external) return item.url
  if (isFromOtherSchool(item)) return item.formattedURL
  // The marketplace has a base address of its own; other contexts use the environment's.
  const base = context === 'marketplace' ? AppConfig.getMarketplaceUrl() : Environment.url
  return base + downloadPath(item.objectId || item.id || item.driveEntry?.objectId)
}

export function videoAddress(item: PreviewItem): string {
  const own = item.url || item.driveEntry?.url
  // `external` must be exactly false to count as stored. Where it is null or undefined, the source
  // type decides.
  const isStored = item.external === false || (!item.external && isFromOtherSchool(item))
  // With `external` false, `formattedURL` "A" and `url` "B" this gives "A". Once there is a
  // `subscriptionURL` it gives "B", as the item's own address then goes first.
  const address = (isStored && !item.subscriptionURL ? item.formattedURL || own : own) || ''
  return address ? Environment.getMappedURL(address) : Environment.url + downloadPath(item.objectId || item.id)
}

/** A video without a picture of its own is listed with the address of the whole file. */
export function posterAddress({ thumbnailResourceUrl, thumbnailURL, formattedURL }: PreviewItem): string | undefined {
  // A thumbnail equal to `formattedURL` gives false here, and so no poster, unless the author's
  // cover is set.
  const picture = thumbnailResourceUrl || (thumbnailURL !== formattedURL && thumbnailURL)
  return picture ? Environment.getMappedURL(picture) : undefined
}

export const widgetAddress = ({ serverDomain, id }: PreviewItem): string =>
  `${serverDomain || `${Environment.url}/fundara`}/resource/${id}/index.html`

export const scriboraPicture = ({ thumbnailPath: hasOne, objectId, id }: PreviewItem): string =>
  hasOne ? Environment.url + thumbnailPath(objectId || id) : fallbackPicture('ResourcePack.png')

/**
 * The parameter is cut out of the address, so the picture isn't asked for as a thumbnail.
 */
export const smartNotebookPicture = ({ thumbnailResourceUrl }: PreviewItem): string =>
  (thumbnailResourceUrl || fallbackPicture('SmartNotebook.png')).replaceAll('&resourceFileType=THUMBNAIL', '')

/** An address that may be linked or framed, or nothing: none that runs as script or brings its own page. */
export const webAddress = (url = ''): string | undefined =>
  /^https?:\/\//i.test(url) && URL.canParse(url) ? url : undefined
