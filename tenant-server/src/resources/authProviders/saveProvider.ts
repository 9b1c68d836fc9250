/*
 * Checks a provider form and writes it to the auth_provider table as a new or replaced row.
 * saveProvider settles the kind, the caller's rights and conflicts with listed providers first,
 * then the secret, and then lets readSettings pick and check the fields that the kind uses. The
 * row is written after the last check, so a refused form changes nothing. Secrets are sealed by
 * the vault before they are stored.
 */
import { z } from 'zod'
import { PROVIDER_TYPE_IDS, type ProviderSettings, SETUP_REFUSALS } from '../../../contract/setup.ts'
import { findUser, type User } from '../../auth/users.ts'
import { line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { checkMayChange } from '../users/rights.ts'
import { isDirectoryFilter } from './askDirectory.ts'
import { findProviderKind, type ProviderKind } from './PROVIDER_TYPES.ts'
import { isCertificate, readMetadata } from './readMetadata.ts'
import { listProviders } from './records.ts'
import { listStoredProviders } from './storedProviders.ts'

/**
 * An absent field and a blank one both end as an empty string, so the checks below need not tell
 * them apart.
 */
const text = line.trim().default('')

/**
 * One form serves all kinds. Fields that a kind does not use are accepted here and left out of its
 * settings by readSettings. adminPassword is not trimmed, because spaces can belong to a password.
 */
export const PROVIDER_FIELDS = {
  id: text,
  authProviderId: text,
  providerName: z.string().trim().max(100).default(''),
  active: z.boolean().default(true),
  uiLoginEnabled: z.boolean().default(false),
  driveEnabled: z.boolean().default(false),
  key: text,
  secret: text,
  url: text,
  base: text,
  filter: text,
  adminUser: text,
  adminPassword: line.default(''),
  certificate: z.string().trim().max(20_000).default(''),
  metadata: z.string().trim().max(500_000).default(''),
  buttonColorCode: z
    .string()
    .regex(/^(#[\da-f]{6})?$/i)
    .default(''),
}

type Entries = Read<typeof PROVIDER_FIELDS>

export const unknownProvider = (isOfTenant: boolean) =>
  refusal(400, isOfTenant ? 'error.tenant.config.authentication.invalid.id' : 'error.auth.provider.id.invalid')

/** Stores a provider of the self-serve kinds, or of those of the whole tenant, and gives its id. */
export function saveProvider(call: Call & { user: User }, entries: Entries, isOfTenant: boolean): string {
  const { db, vault, now } = call
  const kind = findProviderKind(entries.authProviderId)
  if (!entries.authProviderId) throw refusal(400, 'authProviderId may not be empty')
  if (!kind || Boolean(kind.isOfTenant) !== isOfTenant) {
    throw isOfTenant ? refusal(400, 'error.tenant.config.authentication.invalid.authprovider') : unknownProvider(false)
  }
  // Kinds with neither OAuth sign-in nor a drive, such as the directory, need this further check
  // on top of the route's access.
  if (!kind.signIn && !kind.drive) checkMayVouch(call)
  const listed = listProviders(call, isOfTenant)
  // An empty id means a new provider. Any other must be in the list for this flag and not be one
  // of the operator's.
  if (entries.id && !listed.some(({ id, readOnly }) => id === entries.id && !readOnly))
    throw unknownProvider(isOfTenant)
  // Allows one provider for each kind, counting the operator's. Saving a provider again under its
  // own id is no conflict.
  if (listed.some(({ id, authProviderId }) => authProviderId === kind.id && id !== entries.id))
    throw refusal(409, SETUP_REFUSALS.providerExists)

  // A stored secret goes to nobody but the provider that it was entered for.
  const same = listStoredProviders(db).find(
    (one) => one.authProviderId === kind.id && (one.url ?? entries.url) === entries.url,
  )
  const typed = kind.id === PROVIDER_TYPE_IDS.LDAP ? entries.adminPassword : entries.secret
  const secret = typed ? vault.seal(typed) : (same?.sealedSecret ?? null)
  const { settings, checks } = readSettings(kind, entries, secret !== null)
  // Gathers the keys of the checks that are not met, so that the form's faults are reported
  // together. A check counts as met when its value is truthy, which is why plain strings can serve
  // as checks.
  const faults = Object.entries({
    'error.tenant.config.authentication.invalid.providername': entries.providerName !== '',
    ...checks,
  }).flatMap(([key, isMet]) => (isMet ? [] : [key]))
  if (faults.length > 0) throw refusal(400, ...faults)

  const id = entries.id || call.newId()
  // A kind without OAuth sign-in can still offer signing in if it is of the whole tenant. For a
  // self-serve drive kind the ticked box is stored as 0.
  const offersSignIn = entries.uiLoginEnabled && Boolean(kind.signIn ?? kind.isOfTenant)
  // REPLACE drops the old row and inserts a whole new one, so a column missing from this list
  // would lose its value on each edit.
  db.run(
    `INSERT OR REPLACE INTO auth_provider
       (id, type_id, name, settings, secret, updated_at, is_active, offers_sign_in, offers_drive)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ...[id, kind.id, entries.providerName, JSON.stringify(settings), secret, now],
    ...[entries.active, offersSignIn, entries.driveEnabled && Boolean(kind.drive)].map(Number),
  )
  return id
}

/** Who names the directory or the ADFS can have it vouch for any account that signs in outside. */
function checkMayVouch({ db, user }: Call & { user: User }): void {
  // Pools the permissions of the external staff accounts and measures the caller against them. An
  // account that findUser does not find adds none.
  const held = db.values<string>("SELECT id FROM account WHERE type = 'STAFF' AND is_external")
  checkMayChange(
    user,
    held.flatMap((id) => findUser(db, id)?.permissions ?? []),
  )
}

/** What a kind keeps of the form, and by the key of each complaint whether there is no cause for it. */
function readSettings(
  kind: ProviderKind,
  entries: Entries,
  hasSecret: boolean,
): { settings: ProviderSettings; checks: Record<string, unknown> } {
  const { key, url, base, filter, adminUser, certificate, metadata, buttonColorCode } = entries
  if (kind.id === PROVIDER_TYPE_IDS.ADFS) {
    // Called for its refusals alone; the result is dropped and the metadata text itself is stored.
    // Its refusal is thrown at once, so it is not gathered with the other faults.
    readMetadata(metadata)
    return { settings: { metadata, buttonColorCode }, checks: {} }
  }
  if (kind.id !== PROVIDER_TYPE_IDS.LDAP) {
    const checks = { 'error.auth.provider.key.required': key, 'error.auth.provider.secret.required': hasSecret }
    return { settings: { key }, checks }
  }
  return {
    settings: { url, base, filter, adminUser, certificate },
    checks: {
      'error.auth.provider.url.required': /^ldaps?:\/\/[^/]/.test(url) && URL.canParse(url),
      'error.auth.provider.base.required': base,
      'error.auth.provider.filter.required': isDirectoryFilter(filter),
      'error.auth.provider.admin.user.required': adminUser,
      'error.auth.provider.admin.pass.required': hasSecret,
      'error.auth.provider.admin.invalid.certificate': !certificate || isCertificate(certificate),
    },
  }
}
