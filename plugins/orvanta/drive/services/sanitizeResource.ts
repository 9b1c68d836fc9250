/*
 * Builds one flat resource out of a raw entry, in an order that matters: the type is settled
 * first, then the derived fields are laid over a copy of the entry, and last come the address, the
 * download flag and the thumbnails, which read the half-built resource. The raw entry stays in use
 * to the end, so the type written into it at the start also steers later steps.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { getComponentType, isOfKind } from './componentTypes.ts'
import type { DriveResource, Provider, RawResource } from './DriveResource.ts'
import { providerRegistry } from './providerRegistry.ts'
import { otherSchoolAddress, resourceAddress, thumbnailAddress } from './resourceAddresses.ts'

const { MICRO_COMMUNITY, TENANT_COMMUNITY, USER_REPO } = SOURCE_TYPES

/** Gives an entry of any source the form that the drive's screens read. The entry itself gets its object type. */
export function sanitizeResource(
  raw: RawResource,
  contentType?: string | null,
  sourceType = '',
  serverRepoId?: string,
  provider?: Provider,
): DriveResource {
  raw.objectType = defaultObjectType(raw, contentType ?? undefined)
  // A resource type outranks the object type here, while the raw entry keeps its own: a PNG with
  // the resource type "widget" becomes WIDGET, yet raw.objectType is still PNG.
  const objectType = (raw.resourceType || raw.objectType || '').toUpperCase()
  // Entries of USER_REPO are never owned, even when flagged so; those of MICRO_COMMUNITY always
  // are.
  const owner = sourceType === USER_REPO ? false : sourceType === MICRO_COMMUNITY || Boolean(raw.owner)
  const resource: DriveResource = {
    ...raw,
    owner,
    objectType,
    id: (objectType === 'CATEGORY' ? raw.categoryObjectId || raw.id : raw.id || raw.url) ?? '',
    componentType: getComponentType(objectType),
    name: raw.name || raw.title || '',
    sourceType,
    external: Boolean(raw.external),
    relativeExternal: sourceType === TENANT_COMMUNITY || sourceType === USER_REPO,
    canShare: owner && providerRegistry.mayShare && !AppConfig.isContentRepo(),
    thumbnailPath: raw.thumbnailPath || null,
    formattedURL: resourceAddress(raw, true, sourceType, serverRepoId),
    formattedAbsoluteURL: resourceAddress(raw, false, sourceType, serverRepoId),
    ignoreThumbInDrive: isOfKind(objectType, 'FLASH', 'DOCUMENT', 'EXCEL', 'WEBPAGE', 'ORVANTA'),
    sharedCategoryId: sourceType === MICRO_COMMUNITY ? raw.sharedCategoryId : undefined,
  }
  const ownAddress = resourceAddress(resource, true)
  resource.url = raw.url || (objectType === 'CATEGORY' || objectType === 'MICRO_COMMUNITY' ? '' : ownAddress)
  // External entries can be downloaded whoever owns them; others need ownership and an address
  // that maps to one containing Environment.url.
  resource.canDownload = resource.external || (owner && Environment.getMappedURL(ownAddress).includes(Environment.url))
  if (serverRepoId) Object.assign(resource, { serverRepoId, provider, serverDomain: otherSchoolAddress(serverRepoId) })
  if (isOfKind(objectType, 'IMAGE', 'VIDEO', 'DOCUMENT', 'WEBPAGE', 'FLIPCHART'))
    addThumbnails(resource, raw, serverRepoId)
  if (raw.objectType === 'ASSESSMENT' && raw.description)
    resource.description = parseHtml(raw.description).textContent ?? ''
  return resource
}

function defaultObjectType({ objectType, mimeType = '' }: RawResource, contentType?: string): string | undefined {
  // For "image/png" the format "png" is taken. Without a media type both parts are falsy and the
  // content type decides, with the WEBPAGE kind becoming URL.
  const [family, format] = mimeType.split('/')
  return objectType || format || family || (isOfKind(contentType, 'WEBPAGE') ? 'URL' : contentType)
}

function addThumbnails(resource: DriveResource, raw: RawResource, repoId?: string): void {
  const { objectType, sourceType, external } = resource
  const addressOf = (relative: boolean) =>
    external
      ? raw.thumbnailPath || resource.formattedURL
      : thumbnailAddress(raw, objectType, relative, sourceType, repoId)
  resource.thumbnailURL = addressOf(true)
  resource.thumbnailAbsoluteURL = addressOf(false)
  const isWebPage = isOfKind(raw.objectType, 'WEBPAGE')
  // The first match wins. The first and third cases copy the addresses set above, so those must be
  // filled in before.
  if (repoId) resource.thumbnailPath = resource.thumbnailAbsoluteURL
  else if (raw.source && !isWebPage) resource.thumbnailPath = raw.thumbNailUrl
  else if (external && !isWebPage) resource.thumbnailPath = resource.thumbnailURL
  else resource.thumbnailPath = Environment.getMappedURL(thumbnailAddress(raw, objectType, true))
}
