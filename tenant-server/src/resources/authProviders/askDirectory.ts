/*
 * Checks a person's password against the school's LDAP directory. `askDirectory` binds as the user
 * who searches, finds exactly one entry for the login, and binds again as that entry with the
 * password given. A returned text is a reason that concerns the person; a fault of the connection
 * or the settings is logged and thrown as a refusal. `isDirectoryFilter` tests a filter with the
 * same `fill` that the search uses.
 */
import { Client, Filter, FilterParser, InvalidCredentialsError, ResultCodeError } from 'ldapts'
import { isUntrusted } from '#common/isUntrusted.ts'
import type { ProviderSecrets, ProviderSettings } from '../../../contract/setup.ts'
import { refusal } from '../../http/refusal.ts'
import type { Log } from '../../Log.ts'

const TIMEOUT = 5000
const USER_NAME = '{0}'

export const WRONG_PASSWORD = 'wrong password of'

/** Why the school's directory doesn't vouch for this person, for the log; nothing if it does. */
export async function askDirectory(
  log: Log,
  directory: ProviderSettings & ProviderSecrets,
  login: string,
  password: string,
): Promise<string | undefined> {
  // A directory takes a name without a password for a visitor, and lets it in.
  if (!password) return WRONG_PASSWORD
  const { url = '', base = '', filter = '', adminUser = '', adminPassword, certificate } = directory
  const tlsOptions = certificate ? { ca: certificate } : {}
  const isEncrypted = url.startsWith('ldaps:')
  const client = new Client({ url, timeout: TIMEOUT, connectTimeout: TIMEOUT, ...(isEncrypted && { tlsOptions }) })
  // Names the step that would be to blame, so it has to be set before each call that can fail.
  let refused = 'encryption was refused'
  let isUsersTurn = false
  try {
    // With a certificate and an address that isn't `ldaps:`, the line is encrypted before the
    // first bind, so that no password goes ahead of it.
    if (certificate && !isEncrypted) await client.startTLS({ ...tlsOptions, host: new URL(url).hostname })
    refused = 'the user who searches was refused'
    await client.bind(adminUser, adminPassword)
    refused = "the search base doesn't exist or can't be searched"
    // Two results are enough to tell one person from several. The attribute `1.1` asks for no
    // attributes at all, as the entry's name is all that the second bind needs.
    const { searchEntries } = await client.search(base, {
      filter: fill(filter, login),
      attributes: ['1.1'],
      sizeLimit: 2,
    })
    const [entry, another] = searchEntries
    if (!entry) return 'the directory finds nobody for'
    if (another) return 'the directory finds several people for'
    refused = "the person's password could not be checked"
    // The same error means different things before and after this line: earlier it is the
    // searching user's password that is wrong, which is a matter of settings.
    isUsersTurn = true
    await client.bind(entry.dn, password)
    return undefined
  } catch (error) {
    if (isUsersTurn && error instanceof InvalidCredentialsError) return WRONG_PASSWORD
    // Its own answers are often a mere number.
    const isAnswer = error instanceof ResultCodeError
    log.addSignInFailure('directory', isAnswer ? `${refused} (${error.message.trim()})` : error)
    throw refusal(409, isAnswer || isUntrusted(error) ? 'error.login.directory.settings' : 'error.login.directory')
  } finally {
    // The answer stands, however the line ends.
    await client.unbind().catch(() => undefined)
  }
}

export function isDirectoryFilter(filter: string): boolean {
  // The parser throws on a malformed filter, which counts as a no. A filter without the
  // placeholder would find the same entries for every login.
  try {
    return filter.includes(USER_NAME) && Boolean(FilterParser.parseString(fill(filter, 'name')))
  } catch {
    return false
  }
}

/**
 * Escaping keeps a login such as `noo*` literal instead of a wildcard. Splitting and joining fills
 * in each placeholder, and a `$` in the login has no special meaning, as it would in `replace`.
 */
const fill = (filter: string, login: string) => filter.split(USER_NAME).join(Filter.escape(login))
