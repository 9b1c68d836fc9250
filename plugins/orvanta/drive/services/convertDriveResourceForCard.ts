/*
 * Reduces a resource to the fields a card's component stores, preferring addresses without a host.
 * Widgets get a further step that turns their download address into the address of a start page.
 */
import type { DriveResource } from './DriveResource.ts'

const DOWNLOAD = 'downloadResourceFile?resourceId='

/** What a component on a card keeps of a resource. */
export function convertDriveResourceForCard(resource: DriveResource) {
  const { driveEntry, relativeExternal, serverDomain, formattedAbsoluteURL } = resource
  const isAtOwnAddress = resource.url === formattedAbsoluteURL
  // An item whose id is its own address gets an empty `id`.
  const card = {
    type: resource.componentType.toLowerCase(),
    contentType: resource.objectType.toLowerCase(),
    resourceType: isAtOwnAddress ? 'not-widget' : 'widget',
    // Without the host, so that a lesson outlives a change of the school's address.
    url: resource.formattedURL || resource.url || '',
    thumbnailURL: resource.thumbnailURL || resource.thumbnailPath || '',
    id: resource.id === resource.url ? '' : resource.objectId || driveEntry?.id || '',
    convertedPages: driveEntry?.convertedPages || resource.convertedPages,
    external: Boolean(resource.external || relativeExternal),
    relativeExternal,
    serverDomain,
    subscriptionProductId: resource.subscriptionInfo?.productId ?? null,
  }
  if (card.type !== 'widget') return card
  const folder = card.external && !isAtOwnAddress ? `${card.url.split(`/${DOWNLOAD}`)[0]}/${card.id}` : card.url
  // Removing the download part leaves a folder path:
  // '/fundara/resource/downloadResourceFile?resourceId=42' becomes '/fundara/resource/42', and
  // then '/fundara/resource/42/index.html'.
  const url = folder.replace(DOWNLOAD, '')
  return { ...card, url: url.includes('/index.html') ? url : `${url}/index.html` }
}
