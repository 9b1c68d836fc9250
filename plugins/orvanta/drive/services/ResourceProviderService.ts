import { SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { browse } from './browse.ts'
import { getComponentType, isPublishableType } from './componentTypes.ts'
import { convertDriveResourceForCard } from './convertDriveResourceForCard.ts'
import type { DriveEntry, DriveItemDetails, DriveResource, Provider, RawResource, Readers } from './DriveResource.ts'
import { fetchResourceDetail } from './fetchResourceDetail.ts'
import { type DriveMenuEntry, getProviderIdForSourceType, loadProviders, providerRegistry } from './providerRegistry.ts'
import { resourceAddress, thumbnailAddress } from './resourceAddresses.ts'
import { sanitizeResource } from './sanitizeResource.ts'

const { USER_DRIVE, USER_COMMUNITY, MICRO_COMMUNITY } = SOURCE_TYPES

type Folder = { id?: string; sourceType?: string } | undefined
type Identified = { id: string }

const getUserDriveProvider = () => providerRegistry.own.get(USER_DRIVE)

/** The one way of the drive's screens and pickers to every source of resources. */
export const ResourceProviderService = {
  browse,
  sanitizeResource,
  fetchResourceDetail,
  convertDriveResourceForCard,
  getComponentType,
  getProviderIdForSourceType,

  getProviders: (external?: boolean, parentCategoryId?: string | null, includeSharedCategories?: boolean) =>
    loadProviders<Provider>('/drive/providers', external, parentCategoryId, includeSharedCategories),
  getDriveMenu: (external = true, parentCategoryId?: string | null, includeSharedCategories = false) =>
    loadProviders<DriveMenuEntry>('/drive/menu', external, parentCategoryId, includeSharedCategories),
  getUserDriveProvider,
  getUserDriveFolder: getUserDriveProvider,
  getMicroCommunityProvider: () => providerRegistry.own.get(MICRO_COMMUNITY),
  isUserDrive: (folder: Folder) => folder?.sourceType === USER_DRIVE,
  isUserCommunityDrive: (folder: Folder) => folder?.sourceType === USER_COMMUNITY,
  isMicroCommunityRoot: (folder: Folder) => folder?.id === SHARED_ROOT_ID,
  isUserCommunityAdmin: () => providerRegistry.isCommunityAdmin,

  formatResourceUrl: (resource: RawResource, sourceType?: string, repoId?: string) =>
    resourceAddress(resource, true, sourceType, repoId),
  formatResourceUrlAbsolute: (resource: RawResource, sourceType?: string, repoId?: string) =>
    resourceAddress(resource, false, sourceType, repoId),
  thumbnailResourceUrl: (resource: RawResource, objectType?: string, sourceType?: string, repoId?: string) =>
    thumbnailAddress(resource, objectType, true, sourceType, repoId),
  thumbnailResourceAbsoluteUrl: (resource: RawResource, objectType?: string, sourceType?: string, repoId?: string) =>
    thumbnailAddress(resource, objectType, false, sourceType, repoId),

  createFolder,
  createMicroCommunityFolder,
  /** A folder anywhere; at the top of the shared folders that is a new shared folder. */
  createCommunityFolder: (name: string, parentId: string, sourceType?: string) =>
    parentId === SHARED_ROOT_ID ? createMicroCommunityFolder(name, parentId) : createFolder(name, parentId, sourceType),
  renameFolder: ({ id, name }: Identified & { name: string }) => post('/drive/renameFolder', { id, name }),
  moveResource: (moves: (Identified & { categoryId: string })[]) => post<Identified[]>('/drive/move', moves),
  /**
   * The names of the classes before which items are presented now (null without a class), of those that can't open them any
   * more once they are deleted, and of the courses, packs and assignments that keep what they hold of them.
   */
  findUses: (items: Identified[]) =>
    post<{ audiences: (string | null)[]; readers: string[]; keepers: string[] }>('/drive/findUses', {
      idList: items.map(({ id }) => id),
    }),
  /** The names of the colleagues' classes whose homework changes with these items. */
  findFollowingClasses: (items: Identified[]) =>
    post<string[]>('/assignment/findFollowingClasses', { idList: items.map(({ id }) => id) }),
  deleteResource: (items: Identified[]) =>
    post(
      '/drive/delete',
      items.map(({ id }) => ({ id })),
    ),
  copyResources,
  /** Copies an item of the community or of a pack into a folder. The copy comes with its `driveEntry`. */
  downloadFromCommunityRepo: async (id: string, folderId: string, _objectType?: string, sourceType?: string) =>
    (await copyResources([{ id, sourceType }], folderId))[0]!,
  addLink: (value: object, parentId?: string) => post<DriveItemDetails>('/drive/addLink', { ...value, parentId }),
  updateMetaData: (value: object & { idList: string[] }) =>
    postForEnvelope<RawResource[]>('/drive/updateMetaData', value),
  nameExistsInCloudFolder: (addresses: string[]): Promise<RestEnvelope & { warnMsgs?: string[] }> =>
    postForEnvelope('/drive/nameExists', addresses),

  like: ({ id }: Identified) => post('/drive/like', { id, liked: true }),
  unlike: ({ id }: Identified) => post('/drive/like', { id, liked: false }),
  protectResources: (entries: Identified[]) =>
    post('/drive/protect', { idList: entries.map(({ id }) => id), protectedState: true }),
  saveProtectedState: (protectedState: boolean, id: string) => post('/drive/protect', { idList: [id], protectedState }),
  saveFeatured: (items: { categoryObjectId: string; featured: boolean }[]) => post('/drive/feature', items),
  /** `categoryId` is the folder of the community that lists the items. */
  saveSharingMode: (idList: string[], sharing: string, categoryId?: string) =>
    post<{ featured: boolean; readers: Readers }[]>('/drive/share', { idList, sharing, categoryId }),
  /** Shuts out a colleague whom a mail about this item has let in. */
  endAccess: (categoryObjectId: string, userId: string) => post('/drive/item/share/end', { categoryObjectId, userId }),
  /** Gives the members as the server now has them. */
  /** Whom a colleague has added or taken out since `loaded` stays so. */
  saveMicroCommunityUsers: (id: string, users: Identified[], loaded?: Identified[]) =>
    post<NonNullable<DriveEntry['users']>>('/drive/saveMembers', { id, users, loaded }),

  userRepoConnect: (userName: string, password: string, serverUrl: string) =>
    postForEnvelope<string>('/drive/connectRepository', { userName, password, serverUrl }),
  disconnectExternalProvider: (_name: string | undefined, { sourceType }: Partial<Provider>) =>
    post('/drive/disconnect', { sourceType }),

  /** The classes that the user teaches or attends. */
  getMyClasses: (_isStudent?: boolean) =>
    postForEnvelope<
      { id: string; title: string; displayName: string; rosterType: Identified; isLastTaught: boolean }[]
    >('/drive/myClasses', {}),
  getResourceType: () => post<string[]>('/drive/resourceTypes', {}),

  isPublishableType,
  getResourcePublishStatus: (publishTrackerId: string) =>
    post<{ status: string; productId?: number | string }>('/drive/publishStatus', { publishTrackerId }),
  fetchSubscriptionInfo: (id: string) => fetchResourceDetail(id).then(({ subscriptionInfo }) => subscriptionInfo),
  getActiveSubscribersCount: (productId: number | string) => post<number>('/drive/activeSubscribers', { productId }),
}

async function createFolder(name: string, parentId?: string, sourceType: string = USER_DRIVE): Promise<DriveResource> {
  return sanitizeResource(await post<RawResource>('/drive/createFolder', { name, parentId }), undefined, sourceType)
}

async function createMicroCommunityFolder(name: string, parentId?: string): Promise<DriveResource> {
  const parentCategoryObjectId = parentId === SHARED_ROOT_ID ? '' : parentId
  const folder = await post<RawResource>('/sharedcategory/create', { name, parentCategoryObjectId })
  const raw = { ...folder, id: folder.categoryObjectId, objectType: 'MICRO_COMMUNITY' }
  return sanitizeResource(raw, undefined, MICRO_COMMUNITY)
}

/** Copies items of one source into a folder of this school, by default the user's root. */
async function copyResources(items: (Identified & Partial<DriveResource>)[], categoryId?: string) {
  const { sourceType, serverRepoId: repoId } = items[0] ?? {}
  const copies = await post<RawResource[]>('/drive/copy', {
    idList: items.map(({ id }) => id),
    categoryId,
    sourceType,
    repoId,
  })
  return copies.map((copy) => sanitizeResource(copy, undefined, copy.sharedCategoryId ? MICRO_COMMUNITY : USER_DRIVE))
}
