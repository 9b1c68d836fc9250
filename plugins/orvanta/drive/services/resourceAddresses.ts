/*
 * Builds the addresses of files and thumbnails from a resource, its source and its repository. A
 * repository's host comes from `providerRegistry`, so its provider must be registered first;
 * otherwise the host is empty. Thumbnails fall back to the file's own address when no picture was
 * given.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { isOfKind } from './componentTypes.ts'
import type { RawResource } from './DriveResource.ts'
import { downloadPath, pagesPath, snapshotPath, thumbnailPath } from './fileAddresses.ts'
import { providerRegistry } from './providerRegistry.ts'

const { TENANT_COMMUNITY, USER_REPO } = SOURCE_TYPES

export { downloadPath, thumbnailPath }

/** The address at our own server behind which another school's own addresses open, for those who look at what it has. */
export const otherSchoolAddress = (repoId: string): string =>
  `${Environment.url || location.origin}/fundara/resource/outsideFile/${encodeURIComponent(repoId)}`

/** Where a resource's file is: from the page's own host when `relative`, else with the server's address. */
export function resourceAddress(
  resource: RawResource,
  relative: boolean,
  sourceType?: string,
  repoId?: string,
): string | undefined {
  const domain = domainOf(repoId)
  const pathOf = (id?: string) => downloadPath(id) + (resource.converted ? '&resourceFileType=CONVERTED' : '')
  if (sourceType === TENANT_COMMUNITY) {
    // Items of this source get the repository's host even when `relative` is set.
    return resource.external && resource.url?.startsWith('http') ? resource.url : domain + pathOf(resource.objectId)
  }
  // These resources carry their own address, which may be undefined.
  if (resource.external || resource.source || sourceType === USER_REPO) return resource.url
  const id = fileIdOf(resource)
  if (!id) return undefined
  // A converted resource with id 42 gives, when relative,
  // '/fundara/resource/downloadResourceFile?resourceId=42&resourceFileType=CONVERTED'.
  return (relative ? '' : domain || Environment.url) + pathOf(id)
}

export function thumbnailAddress(
  resource: RawResource,
  objectType: string | undefined,
  relative: boolean,
  sourceType?: string,
  repoId?: string,
): string | undefined {
  const domain = domainOf(repoId)
  const server = domain || Environment.url
  const id = fileIdOf(resource)
  const given = resource.thumbnailPath || resource.thumbNailUrl
  const own = (relative ? '' : server) + thumbnailPath(id)
  // Comes before the check for a given thumbnail, so web pages get a snapshot address in either
  // case.
  if (isOfKind(objectType, 'WEBPAGE')) {
    const host = relative ? domain : resource.serverDomain || Environment.url
    return host + snapshotPath(resource.url ?? '')
  }
  // Without a given picture the file itself serves as thumbnail, except for copies by reference,
  // which use the server's thumbnail path.
  if (!given) return resource.copiedByReference ? own : resourceAddress(resource, relative, sourceType, repoId)
  if (resource.external || resource.source) return given
  if (isOfKind(objectType, 'DOCUMENT')) {
    // Only a converted document with at least one page has a first page to show.
    const hasPages = resource.converted && (resource.convertedPages ?? 0) > 0
    const firstPage = `${pagesPath(id)}&thumbnail=true`
    return (relative ? domain : server) + (hasPages ? firstPage : thumbnailPath(id))
  }
  return sourceType === TENANT_COMMUNITY ? domain + thumbnailPath(resource.objectId) : own
}

/**
 * The stored entry's id comes first, then `objectId`, then the row's own id.
 */
const fileIdOf = ({ driveEntry, objectId, id }: RawResource) => driveEntry?.id || objectId || id

/**
 * The paths already begin with '/fundara', so it is taken off the domain to keep it from appearing
 * twice.
 */
function domainOf(repoId = ''): string {
  return providerRegistry.repositories.get(repoId)?.domain?.replace('/fundara', '') ?? ''
}
