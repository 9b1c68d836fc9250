import { Client, Filter, FilterParser, InvalidCredentialsError } from 'ldapts'
import type { ProviderSecrets, ProviderSettings } from '../../../contract/setup.ts'
import { refusal } from '../../http/refusal.ts'
import type { Log } from '../../Log.ts'

const TIMEOUT = 5000
const USER_NAME = '{0}'

/** Whether the school's directory knows one person by this name, and this password as theirs. */
export async function askDirectory(
  log: Log,
  directory: ProviderSettings & ProviderSecrets,
  login: string,
  password: string,
) {
  // A directory takes a name without a password for a visitor, and lets it in.
  if (!password) return false
  const { url = '', base = '', filter = '', adminUser = '', adminPassword, certificate } = directory
  const tlsOptions = certificate ? { ca: certificate } : {}
  const isEncrypted = url.startsWith('ldaps:')
  const client = new Client({ url, timeout: TIMEOUT, connectTimeout: TIMEOUT, ...(isEncrypted && { tlsOptions }) })
  let isUsersTurn = false
  try {
    if (certificate && !isEncrypted) await client.startTLS({ ...tlsOptions, host: new URL(url).hostname })
    await client.bind(adminUser, adminPassword)
    const { searchEntries } = await client.search(base, {
      filter: fill(filter, login),
      attributes: ['1.1'],
      sizeLimit: 2,
    })
    const [entry, another] = searchEntries
    if (!entry || another) return false
    isUsersTurn = true
    await client.bind(entry.dn, password)
    return true
  } catch (error) {
    if (isUsersTurn && error instanceof InvalidCredentialsError) return false
    log.addSignInFailure('directory', error)
    throw refusal(409, 'error.login.directory')
  } finally {
    // The answer stands, however the line ends.
    await client.unbind().catch(() => undefined)
  }
}

export function isDirectoryFilter(filter: string): boolean {
  try {
    return filter.includes(USER_NAME) && Boolean(FilterParser.parseString(fill(filter, 'name')))
  } catch {
    return false
  }
}

const fill = (filter: string, login: string) => filter.split(USER_NAME).join(Filter.escape(login))
