import { SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { folderName } from '../list/itemLabels.ts'
import type { Folder } from '../list/toListRequest.ts'
import type { PathElement, Provider } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'

export type Source = Provider & { text: string }

/** The sources that can be browsed and searched now, each with its name; with `types`, only those. */
export async function loadSources(types?: readonly string[], includeWeb = true): Promise<Source[]> {
  const { data = [] } = await ResourceProviderService.getProviders(!includeWeb, undefined, true)
  return data
    .filter(({ sourceType, connected }) => connected !== false && (!types?.length || types.includes(sourceType)))
    .map(withText)
}

export function withText(provider: Provider): Source {
  const { search } = lang.drive
  const names: Record<string, string> = {
    [SOURCE_TYPES.USER_DRIVE]: search.orvantaDriveLbl,
    [SOURCE_TYPES.MICRO_COMMUNITY]: search.microCommunityLbl,
    [SOURCE_TYPES.WEB_IMAGE]: search.bingImagesLbl,
    [SOURCE_TYPES.WEB_VIDEO]: search.youtubeLbl,
    [SOURCE_TYPES.WEB_PAGE]: search.bingWebPagesLbl,
  }
  return { ...provider, text: names[provider.sourceType] ?? folderName(provider) }
}

/** The way to an item of this school from the top of the source that holds it, given the folders above it. */
export function fullPath(above: readonly PathElement[], item?: Folder): Folder[] {
  const steps: Folder[] = item ? [...above, item] : [...above]
  const top = steps[0]
  const isShared = top?.objectType === 'MICRO_COMMUNITY'
  const isOwn = top?.id === ResourceProviderService.getUserDriveFolder()?.id
  const sourceType = isShared
    ? SOURCE_TYPES.MICRO_COMMUNITY
    : isOwn
      ? SOURCE_TYPES.USER_DRIVE
      : SOURCE_TYPES.USER_COMMUNITY
  const sharedRoot = { id: SHARED_ROOT_ID, name: lang.drive.search.microCommunityLbl, objectType: 'UNDEFINED' }
  return [...(isShared ? [sharedRoot] : []), ...steps].map((step) => ({ ...step, sourceType }))
}
