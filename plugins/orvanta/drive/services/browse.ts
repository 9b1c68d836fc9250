/*
 * Lists one page of a folder or search and gives every source the same result shape. Built-in
 * folders are answered locally, sources with a content type go to the content search, and the rest
 * go to the drive list. Server rows pass through `sanitizeResource`, and on the first page of a
 * drive listing the built-in folders or their matching entries may be added. The total is
 * corrected for those additions.
 */
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { postForEnvelope } from '#foundation/rest/post.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { NAMED_COLORS } from '#foundation/utils/readColor.ts'
import { HEX_COLORS, WALLPAPERS } from './BackgroundProvider.ts'
import { flattenTypes } from './componentTypes.ts'
import type { DriveFilter, DriveResource, Provider, RawResource } from './DriveResource.ts'
import { getProviderIdForSourceType } from './providerRegistry.ts'
import { sanitizeResource } from './sanitizeResource.ts'

export type Listing = RestEnvelope<DriveResource[]> & { data: DriveResource[] }

const { CONTENT_TYPES, PROVIDERS } = DRIVE_CONSTANTS

/** The folders that no server holds, in the order in which they are put in front of the drive's root. */
const BUILT_IN: Record<string, () => RawResource[]> = {
  // Named colours use their name as id, the others their `url`.
  COLOR: () =>
    [
      ...Object.keys(NAMED_COLORS).map((name) => ({ id: name, name })),
      ...HEX_COLORS.map((color) => ({ ...color, id: color.url })),
    ].map((color) => ({ ...color, objectType: 'COLOR' })),
  BACKGROUND: () => WALLPAPERS.map((wallpaper) => ({ ...wallpaper, objectType: 'BACKGROUND', external: true })),
}

/**
 * Looks at own keys only, so an id such as 'toString' isn't taken for a built-in folder.
 */
export const isBuiltInFolder = (id = ''): boolean => Object.hasOwn(BUILT_IN, id)

/** A page of a folder or of a search, in any source. Its pages count from 1. */
export async function browse(
  folder?: string | null,
  repoId?: string | null,
  sourceType = '',
  filter?: DriveFilter | null,
  sort?: { field?: string; dir?: string } | null,
  paging?: { pageNumber?: number; pageSize?: number } | null,
  searchString?: string | null,
  sharedCategoryId?: string,
  provider?: Provider,
): Promise<Listing> {
  const [folderId, words] = [folder ?? '', searchString ?? '']
  // Built-in folders ignore paging and sorting: all matching entries come at once, without a
  // total.
  if (isBuiltInFolder(folderId)) return { data: listBuiltIn(folderId, words) }
  const types = flattenTypes(filter?.objectTypes)
  const listsFolders = types.includes('CATEGORY')
  // Callers count pages from 1 and the server from 0, so page 3 is sent as 2, and a missing page
  // or 0 is sent as 0. Listings that include folders default to sorting by name and to 100 rows
  // instead of 20.
  const page = {
    sortField: sort?.field || (listsFolders ? 'name' : 'lastUpdatedOn'),
    sortDirection: sort?.dir || 'asc',
    pageNumber: (paging?.pageNumber || 1) - 1,
    pageSize: paging?.pageSize || (listsFolders ? 100 : 20),
    sourceType,
    sharedCategoryId,
  }
  const contentType = CONTENT_TYPES[sourceType]
  // Without a `repoId` the folder's own id serves as the repository id, which is also the key
  // under which the registry stores such a source.
  const serverRepoId = sourceType === SOURCE_TYPES.TENANT_COMMUNITY ? repoId || folderId : undefined
  const userRepoId = sourceType === SOURCE_TYPES.USER_REPO ? (repoId ?? undefined) : undefined
  const answer = await (contentType
    ? postForEnvelope<RawResource[]>('/content/search', { ...page, contentType, keywords: words })
    : postForEnvelope<RawResource[]>('/drive/list', {
        ...page,
        ...(isCloudFolder(folderId) && { pageSize: 100 }),
        searchString: words,
        filter: filter ?? {},
        categoryObjectId: folderId,
        serverRepoId,
        userRepoId,
      }))
  const data = (answer.data ?? []).map((raw) =>
    sanitizeResource(raw, contentType, sourceType, serverRepoId || userRepoId || '', provider),
  )
  // Must be read before `addBuiltIn`, which changes `data` in place.
  const found = data.length
  if (page.pageNumber === 0 && !contentType) addBuiltIn(data, folderId, types, words)
  const { totalElements } = answer
  // Adds what was put in locally: a total of 45 with 20 rows that grew to 22 gives 45 + 22 - 20 =
  // 47. `Number` keeps a total that comes as text from being concatenated.
  const count = totalElements === undefined ? undefined : Number(totalElements) + data.length - found
  return { ...answer, data, totalElements: count }
}

export const isCloudFolder = (id?: string | null): boolean =>
  Object.keys(PROVIDERS).some((start) => id?.startsWith(start))

function listBuiltIn(folderId: string, words: string): DriveResource[] {
  const entries = BUILT_IN[folderId]?.() ?? []
  return entries.filter(({ name }) => name?.includes(words.toLowerCase())).map((entry) => sanitizeResource(entry))
}

function addBuiltIn(data: DriveResource[], folderId: string, types: string[], words: string): void {
  // An empty `folderId` also means the root, so the parent's id is taken from a listed row where
  // there is one.
  const categoryId = data[0]?.categoryId ?? folderId
  const isRoot = !folderId || folderId === getProviderIdForSourceType(SOURCE_TYPES.USER_DRIVE)
  for (const id of Object.keys(BUILT_IN).filter((id) => types.includes(id))) {
    // A search within a folder appends matching entries themselves; otherwise only the root gets
    // the folders, and only those whose type the filter names.
    if (folderId && words) data.push(...listBuiltIn(id, words))
    else if (isRoot) {
      data.unshift({ objectType: 'CATEGORY', componentType: 'CATEGORY', sourceType: '', id, categoryId, name: id })
    }
  }
}
