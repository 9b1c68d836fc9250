import { isEmailAddress } from '#drive/details/emailAddresses.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'

/** An account as a form, a request or a row of a file would have it. */
export interface UserEntries {
  apiType: 'staff' | 'student'
  userName?: string
  emailAddress?: string
  userStatus?: boolean
  externallyAuthorized?: boolean
  password?: string
  confirmPassword?: string
  /** These two tell of the stored account. */
  hasPassword?: boolean
  isGuest?: boolean
}

export type UserField = 'activeUser' | 'username' | 'email' | 'newPassword' | 'confirmPassword'

/** Names its text under `config.permissions.validation`. */
export type UserRule =
  | 'activeUser'
  | 'usernameLength'
  | `${'staff' | 'student'}Fields${'' | 'NotCloudy'}`
  | 'emailFormat'
  | 'passwordRequired'
  | 'passwordFormat'
  | 'passwordMatch'

/** The first rule that each field breaks. Only schools in the cloud need addresses. */
export function findUserFaults(user: UserEntries, isCloud = true): Partial<Record<UserField, UserRule>> {
  const [name, email] = [user.userName?.trim() ?? '', user.emailAddress?.trim() ?? '']
  const { apiType, password = '' } = user
  const isStaff = apiType === 'staff'
  const missing = `${apiType}Fields${isCloud ? '' : 'NotCloudy'}` as const
  // An address that serves as the user name is as long as it is.
  const isOfBadLength = name !== '' && name !== email && (name.length < 3 || name.length > 50)
  const needsPassword = !user.externallyAuthorized && !user.hasPassword && !user.isGuest
  const rules: [UserField, UserRule, isBroken: unknown][] = [
    ['activeUser', 'activeUser', isCloud && user.userStatus && !name && !email],
    ['username', 'usernameLength', isOfBadLength],
    ['username', missing, !name && (isStaff || !email)],
    ['email', missing, isCloud && !email && (isStaff || !name)],
    ['email', 'emailFormat', email && !isEmailAddress(email)],
    ['newPassword', 'passwordRequired', needsPassword && !password],
    ['newPassword', 'passwordFormat', password && !isGoodPassword(password)],
    ['confirmPassword', 'passwordMatch', password && user.confirmPassword !== password],
  ]
  const faults: Partial<Record<UserField, UserRule>> = {}
  for (const [field, rule, isBroken] of rules) if (isBroken) faults[field] ??= rule
  return faults
}
