import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'

export interface Named {
  id: string
  name: string
}

export interface Permission extends Named {
  id: PermissionCode
}

export interface PermissionGroup extends Named {
  permissions: Permission[]
}

export interface RoleRecord extends Named {
  objectType: 'ROLE'
  apiType: 'role'
  permissions: Permission[]
  /** One of the three that every school has: it can't be renamed or deleted. */
  isFixed: boolean
  userCount: number
  lastUpdatedOn: number
}

export interface UserRecord {
  id: string
  userId: string
  objectType: 'USER'
  apiType: 'staff' | 'student'
  firstName: string
  lastName: string
  userName: string
  emailAddress: string
  userCode: string
  /** Whether the account is active. */
  userStatus: boolean
  userIsPublisher: boolean
  externallyAuthorized: boolean
  hasPassword: boolean
  /** Whether the school's directory checks another one: what is set here lets nobody in. */
  isPasswordElsewhere: boolean
  /** A student of a class list, who joins sessions by name and needs no password. */
  isGuest: boolean
  sisGenerated: boolean
  /** Holds permissions that the reader lacks, and so can't be changed by the reader. */
  isOutranking?: boolean
  userRoles: Named[]
  includes: Permission[]
  excludes: Permission[]
  lastModifiedDate: number
  lastUpdatedOn: number
}

/** Who takes over in which shared folder. */
export interface Heir {
  folderId: string
  userId: string
}

/** A shared folder in which somebody who leaves has something that a colleague must take over. */
export interface LeftFolder extends Named {
  heirs: Named[]
  /** The one of them who gets it unless another is chosen. */
  proposed?: string
}

/** Scores in percent. Both bounds belong to it; one that two bands share counts for the higher. */
export interface PerformanceBand {
  id: string
  label: string
  gradeMin: number
  gradeMax: number
}

export interface BandSet {
  id: string
  objectType: 'PERFORMANCE_BAND'
  apiType: 'performanceBand'
  title: string
  /** None: it is for every grade. */
  gradeLevels: Named[]
  /** Highest first. */
  performanceBands: PerformanceBand[]
  lastUpdatedOn: number
}

export interface RosterPerson {
  id: string
  firstName: string
  lastName: string
  userName: string
}

export interface RosterClass {
  id: string
  title: string
  code: string
  staff: RosterPerson[]
}

export interface Roster extends RosterClass {
  students: RosterPerson[]
}

export const JOB_TYPE_IDS = {
  STAFF: '12d1555d3ef94070ae01fd4e3267fb32',
  STUDENT: '3e47903686fc41188c3a4ee486c9e4cf',
  MARKETING: '5c0b7e21a4d94f6b8e13c7a2d9f04b66',
} as const

export interface ImportCounts {
  added: number
  changed: number
  /** Rows that said nothing new. */
  unchanged: number
  failed: number
}

export interface JobRecord extends ImportCounts {
  id: string
  filename: string
  statusId: 'running' | 'completed' | 'completed_with_errors' | 'failed'
  status: string
  typeId: string
  type: string
  username: string
  startTime: number
  endTime: number | null
  /** The keys of what has made the whole job fail. */
  reasons: string[]
}

/** Times are milliseconds; what is empty restricts nothing. */
export interface JobFilter {
  statusId?: string
  typeId?: string
  startTime?: number
  endTime?: number
  userName?: string
  userId?: string
  filterTime?: number
}

export interface JobError {
  id: string
  /** As a spreadsheet shows it. */
  rowNumber: number
  reasons: string[]
  /** The row's cells, without its password. */
  record: string
}

/** An account as an import has found and left it, each by the columns of a list of users. */
export interface JobChange {
  id: string
  rowNumber: number
  before: Record<string, string>
  after: Record<string, string>
  hasNewPassword: boolean
}

/** Somebody known whom a row of an import means. */
export interface ListedPerson {
  rowNumber: number
  userName: string
  name: string
}

/** Its user name belongs to somebody with another name. */
export interface OtherPerson extends ListedPerson {
  newName: string
}

export interface AdminJurisdiction extends Named {
  selectedStandards: number
  totalStandards: number
}

export interface AdminStandard {
  id: string
  title: string
  description: string
  selected: boolean
}

export const PROVIDER_TYPE_IDS = {
  LDAP: 'd80911afae5e42c4905fc6873a8b13dd',
  GOOGLE: '62ce0b0ea96948fc85ea9e532be4e129',
  FACEBOOK: 'bf88632c4b6841ea88b537189a345583',
  OFFICE365: 'a2142248e6a211e3bcd700059a3c7a00',
  CLEVER: '49d39bcf24934d4e8426cbefa04c80e9',
  ADFS: 'e3066d62fdf3475ba2d8025e36e2607c',
  DROP_BOX: 'b16212b629cb11e39db5f01faf2623ff',
  SKY_DRIVE: 'b5e6878729cb11e39db5f01faf2623ff',
  SKY_DRIVE_BUSINESS: '2fd4385674bb411690b37d2b6e083573',
} as const

export interface ProviderType extends Named {
  shortName: string
  description: string
  /** What the school registers at the provider: for signing in, and for the drive. */
  returnAddresses: string[]
}

export interface ProviderSettings {
  key?: string
  url?: string
  base?: string
  filter?: string
  adminUser?: string
  certificate?: string
  metadata?: string
  buttonColorCode?: string
}

/** They are only ever sent to the server. */
export interface ProviderSecrets {
  secret?: string
  adminPassword?: string
}

export interface AuthenticationProviderRecord extends ProviderSettings, ProviderSecrets {
  id?: string | null
  tenantId?: string
  providerName?: string
  authProviderId?: string
  authTypeId?: string
  uiLoginEnabled?: boolean
  driveEnabled?: boolean
  active?: boolean
  /** A secret is stored, which an empty field leaves as it is. */
  hasSecret?: boolean
  /** It stands in the operator's file. */
  readOnly?: boolean
  createdOn?: number
  createdBy?: string
  lastUpdatedOn?: number | string
  lastUpdatedBy?: string | false
}

/** Why the administration turns something down. */
export const SETUP_REFUSALS = {
  gone: 'error.setup.gone',
  userNameExists: 'error.user.name.exists',
  emailExists: 'error.email.exists',
  badPassword: 'error.password.rules.not.met',
  beyondOwnRights: 'error.setup.beyond.own.rights',
  outranked: 'error.setup.outranked',
  wrongKindOfRight: 'error.setup.wrong.kind.of.right',
  lastAdministrator: 'error.setup.last.administrator',
  lastHolder: 'error.setup.last.holder',
  ownAccount: 'error.setup.own.account',
  onlyTeacher: 'error.setup.only.teacher',
  roleNameExists: 'error.setup.role.name.exists',
  fixedRole: 'error.setup.role.fixed',
  roleInUse: 'error.setup.role.in.use',
  providerExists: 'error.setup.provider.exists',
  /** Comes with the titles, as `columns`. */
  unknownColumns: 'error.setup.unknown.columns',
  /** Comes with each `OtherPerson`, as `people`. */
  otherPeople: 'error.setup.other.people',
  /** Comes with each `ListedPerson`, as `people`. */
  inactivePeople: 'error.setup.inactive.people',
  /** Comes with the number of rows, as `count`. */
  sharedPasswords: 'error.setup.shared.passwords',
} as const
