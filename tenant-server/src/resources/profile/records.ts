/*
 * Reads and writes what is stored of a profile. Names, email and avatar are in the account table;
 * the rest is in the profile table, with most fields together as JSON in its details column.
 * Writers set one column at a time through setProfileColumn, and toOwnProfile joins both tables
 * into the shape that the web application reads.
 */
import type { UserProfile } from '#accounts/profile/UserProfileSchema.ts'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import type { User } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import { isPasswordElsewhere } from '../authProviders/storedProviders.ts'

export type Details = Partial<Record<keyof UserProfile, unknown>>

interface Columns {
  details: string
  logo: string | null
  banner_id: string | null
  connect_code: string | null
}

/**
 * The last two are truth values that the database gives as 0 or 1.
 */
interface ProfileRow extends Columns {
  email: string | null
  avatar: string | null
  emailOptIn: number
  hasPassword: number
}

/**
 * An account may have no profile row yet. The left join still finds it, with '{}' for the details
 * and null for the other profile columns. The id must be that of an existing account.
 */
export function readProfileRow(db: Store, userId: string): ProfileRow {
  return db.one<ProfileRow>(
    `SELECT email, avatar, email_opt_in AS emailOptIn, password IS NOT NULL AS hasPassword,
       coalesce(details, '{}') AS details, logo, banner_id, connect_code
     FROM account LEFT JOIN profile ON account_id = id WHERE id = ?`,
    userId,
  )!
}

export const readDetails = (db: Store, userId: string): Details => JSON.parse(readProfileRow(db, userId).details)

/**
 * Creates the row on the first write and later changes just the named column. The name becomes
 * part of the SQL text, so it must come from the code, never from a request.
 */
export function setProfileColumn<Name extends keyof Columns>(
  db: Store,
  userId: string,
  name: Name,
  value: Columns[Name],
) {
  db.run(
    `INSERT INTO profile (account_id, ${name}) VALUES (?, ?) ON CONFLICT (account_id) DO UPDATE SET ${name} = excluded.${name}`,
    userId,
    value,
  )
}

/** The whole profile, as its owner reads it. */
export function toOwnProfile(db: Store, user: User): Details {
  const { id, firstName, middleName, lastName } = user
  const row = readProfileRow(db, id)
  // The details are spread first, so that a key of the same name in them can't displace what the
  // account says.
  return {
    ...JSON.parse(row.details),
    globalId: id,
    firstName,
    middleName,
    lastName,
    email: row.email ?? '',
    emailOptIn: String(row.emailOptIn === 1),
    hasPassword: row.hasPassword === 1 && !isPasswordElsewhere(db, user),
    avatarPath: row.avatar ?? '',
    logoPath: row.logo ?? undefined,
    bannerPath: row.banner_id ? downloadPath(row.banner_id) : '',
    editable: true,
  }
}
