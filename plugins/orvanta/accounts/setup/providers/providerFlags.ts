import { PROVIDER_TYPE_IDS as IDS } from '#tenant-server/contract/setup.ts'

/** What the form shows for a type. A record's two switches are off where its type doesn't keep them. */
type Flag =
  | 'keepsLogin'
  | 'keepsDrive'
  | 'isUILogin'
  | 'isLDAP'
  | 'isUIDrive'
  | 'isOAUTH'
  | 'isSAMLorLDAP'
  | 'isSORT'
  | 'isURL'
  | 'isGoogle'

export type ProviderFlags = Partial<Record<Flag, true>>

const DRIVE: Flag[] = ['keepsDrive', 'isOAUTH', 'isSORT']

const SELF_SERVE: Record<string, Flag[]> = {
  [IDS.LDAP]: ['isLDAP', 'isUIDrive', 'isSAMLorLDAP', 'isURL'],
  [IDS.DROP_BOX]: DRIVE,
  [IDS.SKY_DRIVE]: DRIVE,
  [IDS.SKY_DRIVE_BUSINESS]: DRIVE,
  [IDS.GOOGLE]: ['keepsLogin', 'keepsDrive', 'isUILogin', 'isOAUTH', 'isSORT', 'isGoogle'],
  [IDS.FACEBOOK]: ['keepsLogin', 'isUILogin', 'isUIDrive', 'isOAUTH', 'isSORT'],
  [IDS.OFFICE365]: ['keepsLogin', 'isUILogin', 'isOAUTH'],
  [IDS.CLEVER]: ['keepsLogin', 'isUILogin', 'isOAUTH', 'isSORT'],
}

const OF_TENANT: Record<string, Flag[]> = {
  [IDS.ADFS]: ['keepsLogin', 'isUILogin', 'isUIDrive', 'isSAMLorLDAP', 'isURL'],
  '71a6c880109048a0b15d4b32afe49d78': ['isUILogin', 'isUIDrive', 'isOAUTH', 'isURL'],
}

export function providerFlags(typeId = '', isSelfServe = true): ProviderFlags {
  const flags = isSelfServe
    ? (SELF_SERVE[typeId] ?? ['isUIDrive', 'isOAUTH', 'isURL'])
    : (OF_TENANT[typeId] ?? ['keepsLogin', 'keepsDrive', 'isOAUTH'])
  return Object.fromEntries(flags.map((flag) => [flag, true]))
}
