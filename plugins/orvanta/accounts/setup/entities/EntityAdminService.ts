/*
 * Turns what the setup screens ask for into POST requests and returns the promise of each answer.
 * It keeps nothing between calls, so a caller that saves a known account passes both the edited
 * entity and the one it loaded. Lists and searches go through listRequest, which fills in defaults
 * and shifts the page number. Saves of staff and students go through toSaveRecord, which regroups
 * the flat fields of a form into a nested record; entities of other types are sent as they stand.
 */
import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { REFERENCE_TYPES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import type { Heir, LeftFolder, Named, PermissionGroup, RoleRecord, UserRecord } from '#tenant-server/contract/setup.ts'

interface ListOptions {
  entityType: string
  page?: number
  pageSize?: number
  sortField?: string
  sortDirection?: string
}

/**
 * The extra members serve editing: toSaveRecord puts both passwords under `user` and the heirs at
 * the top level of what is sent.
 */
export type UserEntity = Partial<UserRecord> & { password?: string; confirmPassword?: string; heirs?: Heir[] }

/** Accounts, roles and bands, each under the path of its type. Pages count from 1, but for the holders of a role. */
export const EntityAdminService = {
  getEntityById: <Entity>(id: string, type: string) => post<Entity>(`/${type}/details/find`, { id }),

  getAllEntities: <Entity>({ entityType, page, pageSize, sortField, sortDirection }: ListOptions) =>
    postForEnvelope<Entity[]>(
      `/${entityType}/findAll`,
      listRequest({ pageSize, pageNumber: page }, sortField, sortDirection),
    ),

  getEntityCount: (type: string) => post<number>(`/${type}/count`, undefined),

  searchEntities: <Entity>(type: string, searchString: string, ...list: Parameters<typeof listRequest>) =>
    postForEnvelope<Entity[]>(`/${type}/search`, { searchString, ...listRequest(...list) }),

  /** Of a known account only what differs from `loaded` is sent. */
  saveEntity<Saved>(entity: { id?: string }, type: string, loaded?: UserEntity) {
    const isAccount = type === 'staff' || type === 'student'
    // The id is set after the spread because an unchanged id need not be among the changed fields,
    // and the save must still name its account.
    const sent = isAccount ? toSaveRecord({ ...changedFields(entity, loaded), id: entity.id }, loaded) : entity
    return post<Saved>(`/${type}/save`, sent)
  },

  deleteEntity: (id: string, type: string, heirs?: Heir[]) => post(`/${type}/delete`, { id, heirs }),

  /** The shared folders in which a colleague must take over from this member of staff. */
  getLeftFolders: (id: string) => post<LeftFolder[]>('/staff/leftFolders/find', { id }),

  getUserStatuses: () =>
    post<Named[]>('/referenceType/findReferenceCodesByTypeId', { referenceTypeId: REFERENCE_TYPES.USER_STATUSES }),

  changePassword: (userId: string, password: string, repeatPassword: string) =>
    post('/user/password/save', { userId, password, repeatPassword }),

  acceptTerms: (sourceSystem: string = PROTOCOL.SOURCE.orvanta, sourceVersion: string = PROTOCOL.VERSION.v3) =>
    post('/user/acceptTermsAndConditions', { sourceSystem, sourceVersion }),

  /** The user names that accounts share but for case or accents' form. */
  getAlikeNames: () => post<string[]>('/user/alike/find', undefined),

  getRole: (searchString: string) => post<RoleRecord[]>('/role/search', { searchString }),

  getAllRoles: () => post<RoleRecord[]>('/role/roles/permissions/find', undefined),

  // The page number is sent as given, without the shift of listRequest: 0 is the first page and 1
  // the second.
  getUsersWithRole: (id: string, pageNumber = 0, pageSize = 3) =>
    postForEnvelope<UserRecord[]>('/user/user/find', { id, pageNumber, pageSize }),

  getAllPermissions: () => post<PermissionGroup[]>('/permission/details/find', undefined),
}

function listRequest(
  { pageSize = 10, pageNumber }: { pageSize?: number; pageNumber?: number } = {},
  sortField = 'lastUpdatedOn',
  sortDirection = 'DESC',
) {
  // Page 3 is sent as 2. A missing page and page 0 both become 0, so the first page is never sent
  // as -1.
  return { pageSize, pageNumber: pageNumber ? pageNumber - 1 : 0, sortField, sortDirection }
}

/** Two people may change an account's lists at once: the school joins what each has chosen. */
function toSaveRecord(entity: UserEntity, loaded?: UserEntity) {
  const { id, firstName, lastName, userName, userCode, emailAddress } = entity
  const { userStatus, userIsPublisher, externallyAuthorized, password, confirmPassword } = entity
  return {
    firstName,
    ...grantsOf(entity),
    loaded: loaded && grantsOf(loaded),
    id,
    heirs: entity.heirs,
    user: {
      userStatus,
      userIsPublisher,
      externallyAuthorized,
      userName,
      userCode,
      emailAddress,
      password,
      confirmPassword,
    },
    person: { firstName, lastName },
  }
}

/**
 * Roles are cut down to id and name. A list that is undefined stays undefined, so a list left
 * alone remains distinct from one that was emptied.
 */
function grantsOf({ userRoles, includes, excludes }: UserEntity) {
  return { userRoles: userRoles?.map(({ id, name }) => ({ id, name })), includes, excludes }
}
