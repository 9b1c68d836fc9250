import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { flattenTypes } from '../services/componentTypes.ts'
import type { DriveFilter, PathElement, Provider } from '../services/DriveResource.ts'

/** A folder as trees, crumbs and lists hand it to each other. */
export interface Folder extends Partial<PathElement> {
  text?: string
  serverRepoId?: string
  userRepoId?: string
  repoId?: string
  sharedCategoryId?: string
  type?: string
  componentType?: string
  isSharedWithSchool?: boolean
  /** From the top of its source down to the folder itself. */
  path?: Folder[]
}

export interface LoadOptions {
  type?: string
  folder?: Folder
  filter?: DriveFilter
  provider?: Partial<Provider>
  query?: string | { value?: string }
  /** The list holds this one item, wherever it lies. */
  itemId?: string
}

export interface ListSettings {
  categoryObjectId?: string
  sourceType?: string
  sharedCategoryId?: string
  provider?: Partial<Provider>
  contentFilters?: readonly string[]
  defaultContentFilters?: readonly string[]
  useContentFilters?: boolean
  includeLBA?: boolean
  includeNonLbaLesson?: boolean
  excludeProtected?: boolean
  excludeExternal?: boolean
}

const { USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO, MICRO_COMMUNITY, PUBLISHER_REPO } = SOURCE_TYPES

/** The sources that a server of ours keeps: they sort, search by filter and have details. */
export const OWN_SOURCES: readonly string[] = [
  USER_DRIVE,
  USER_COMMUNITY,
  TENANT_COMMUNITY,
  USER_REPO,
  MICRO_COMMUNITY,
  PUBLISHER_REPO,
  SOURCE_TYPES.WIDGETS,
]

/** What a list with these settings asks its source for one load. */
export function toListRequest(list: ListSettings, { type, folder = {}, filter: asked, provider, query }: LoadOptions) {
  const isSearch = type === DRIVE_CONSTANTS.SEARCH_TYPES.QUERY
  const { drive, ...narrowing } = asked ?? { objectTypes: list.contentFilters }
  const chosen = drive ?? provider ?? {}
  const sourceType = (isSearch ? list.provider?.sourceType : folder.sourceType || list.sourceType) || USER_DRIVE
  const isOwn = OWN_SOURCES.includes(sourceType)
  const types = flattenTypes(list.useContentFilters ? list.contentFilters : narrowing.objectTypes)
  const filter: DriveFilter = {
    ...narrowing,
    objectTypes: types.length ? types : flattenTypes(list.defaultContentFilters),
    includeLBA: list.includeLBA,
    includeNonLbaLesson: list.includeNonLbaLesson,
    excludeProtected: list.excludeProtected,
    ...(list.excludeExternal && { external: false }),
    ...(isSearch && { allDrive: true }),
  }
  const keepsOrder = DRIVE_CONSTANTS.SORT_BY_SEQUENCE_TYPES.includes(folder.type ?? folder.componentType ?? '')
  return {
    isSearch,
    sourceType,
    filter,
    folderId: isSearch && !isOwn ? sourceType : folder.id || chosen.id || list.categoryObjectId || '',
    repoId: folder.serverRepoId || folder.userRepoId || folder.repoId || chosen.userRepoId || '',
    words: (isSearch && (typeof query === 'object' ? query.value : query)) || '',
    sharedCategoryId: folder.sharedCategoryId || list.sharedCategoryId,
    sortingDisabled: !isOwn || (!isSearch && keepsOrder),
  }
}

/** A folder with what it takes to ask for it, which the top of its source knows. */
export function inSource(top: Folder, folder: Folder): Folder {
  const repoId = top.sourceType === TENANT_COMMUNITY ? top.id : top.userRepoId
  return { ...folder, repoId, sourceType: folder.sourceType || top.sourceType }
}
