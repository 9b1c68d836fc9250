/** The parts of an address, as `Server.buildUrl` joins them. */
export interface UrlParts {
  protocol?: string
  hostname?: string
  port?: number
  pathname?: string
  query?: Record<string, string>
}

export interface ExchangeData {
  id: string
  /** Where the back-end takes the provider's code. */
  endpoint?: string
  /** The provider knows our return address with "/" at its end. */
  endingSlash?: boolean
  /**
   * Absent for ADFS, whose entry has nothing but an id, so readers have to cope with a missing
   * address and endpoint.
   */
  urlParts?: UrlParts
}

/**
 * The values, not the keys, are the names used elsewhere: `GDRIVEAPP` stands for "GoogleDriveApp".
 */
const PROVIDERS = {
  ADFS: 'ADFS',
  GOOGLE: 'Google',
  GDRIVEAPP: 'GoogleDriveApp',
  FACEBOOK: 'Facebook',
  OFFICE365: 'Office365',
  CLEVER: 'Clever',
} as const

/**
 * The union of the values above. A new provider there makes the compiler ask for an entry in
 * `EXCHANGEDATA` too.
 */
export type ProviderName = (typeof PROVIDERS)[keyof typeof PROVIDERS]

/** The names of the providers by the ids under which a tenant's records know them. */
const PROVIDERIDS: Readonly<Record<string, ProviderName>> = {
  '62ce0b0ea96948fc85ea9e532be4e129': 'Google',
  bf88632c4b6841ea88b537189a345583: 'Facebook',
  a2142248e6a211e3bcd700059a3c7a00: 'Office365',
  e3066d62fdf3475ba2d8025e36e2607c: 'ADFS',
  '49d39bcf24934d4e8426cbefa04c80e9': 'Clever',
}

const GOOGLE_SCOPE = 'openid email profile'
/**
 * Used twice for the Drive entry: once as it stands and once with ".file" added, which is a
 * narrower scope of its own.
 */
const DRIVE_SCOPE = 'https://www.googleapis.com/auth/drive'

/**
 * Built while the module loads. The helper functions below are hoisted, but `PROVIDERIDS` and the
 * scopes are constants and have to stand above this table.
 */
const EXCHANGEDATA: Readonly<Record<ProviderName, ExchangeData>> = {
  Facebook: {
    id: idOf('Facebook'),
    endpoint: '/login/oauth/facebook/callback',
    endingSlash: true,
    urlParts: address('www.facebook.com', '/dialog/oauth', { scope: 'email', response_type: 'code', display: 'popup' }),
  },
  Google: {
    id: idOf('Google'),
    endpoint: '/login/oauth/google/callback',
    endingSlash: false,
    urlParts: googleAddress(GOOGLE_SCOPE),
  },
  GoogleDriveApp: {
    id: idOf('Google'),
    endpoint: '/resource/gdriveapp/callback',
    endingSlash: false,
    urlParts: googleAddress(`${GOOGLE_SCOPE} ${DRIVE_SCOPE} ${DRIVE_SCOPE}.file`),
  },
  Office365: {
    id: idOf('Office365'),
    endpoint: '/login/oauth/office365/callback',
    endingSlash: false,
    urlParts: address('login.microsoftonline.com', '/common/oauth2/authorize', {
      response_type: 'code',
      resource: 'https://graph.windows.net',
    }),
  },
  Clever: {
    id: idOf('Clever'),
    endpoint: '/login/oauth/clever/callback',
    endingSlash: false,
    urlParts: address('clever.com', '/oauth/authorize', { response_type: 'code' }),
  },
  ADFS: { id: idOf('ADFS') },
}

/** What each sign-in provider needs. */
export const OAUTH_EXCHANGE_TABLE = { PROVIDERS, PROVIDERIDS, EXCHANGEDATA }

/**
 * Searches the id table backwards, from name to id. "GoogleDriveApp" has no id there, which is why
 * its entry asks for that of "Google"; asking for its own name would give undefined in spite of
 * the `!`.
 */
function idOf(name: ProviderName): string {
  return Object.keys(PROVIDERIDS).find((id) => PROVIDERIDS[id] === name)!
}

function address(hostname: string, pathname: string, query: Record<string, string>): UrlParts {
  return { protocol: 'https', hostname, port: 80, pathname, query }
}

/**
 * Both Google entries share this and differ only in scope. Offline access asks Google for a
 * refresh token, and the forced prompt has the user consent again even if they have done so
 * before.
 */
function googleAddress(scope: string): UrlParts {
  return address('accounts.google.com', '/o/oauth2/auth', {
    response_type: 'code',
    access_type: 'offline',
    approval_prompt: 'force',
    scope,
  })
}
