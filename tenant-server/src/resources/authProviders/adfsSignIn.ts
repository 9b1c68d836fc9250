/*
 * Signs people in through a school's ADFS by SAML, in three requests. The first stores a request
 * with the hash of a browser secret and sends the browser to ADFS. The second takes the posted
 * answer, checks it against the open request and swaps it for a ticket. The third redeems the
 * ticket, compares the browser's cookie with the stored hash and enters the user. The row in
 * `saml_request` carries the state between them, and outcomes go to the start page as `code` or
 * `error`.
 */
import { type Profile, SAML, ValidateInResponseTo } from '@node-saml/node-saml'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { PROVIDER_TYPE_IDS } from '../../../contract/setup.ts'
import { enter } from '../../auth/enter.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import { readCookies } from '../../http/cookies.ts'
import { redirectTo } from '../../http/FileAnswer.ts'
import { line } from '../../http/fields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { asSchool } from '../../work/workingFor.ts'
import type { Identity } from '../signInProviders/askProvider.ts'
import { findKnownUser, mustUsePassword } from '../signInProviders/enterAs.ts'
import { readMetadata } from './readMetadata.ts'
import { homeOf, SAML_PATH } from './records.ts'
import { findAdfs } from './storedProviders.ts'

const BROWSER_COOKIE = 'orvanta-saml'
/**
 * Ten minutes in milliseconds. The row and the cookie share it; the cookie counts in seconds, so
 * it gets 600.
 */
const REQUEST_LASTS = 10 * 60_000
const STARTS_PER_ADDRESS = 2000
/**
 * A minute's difference between the clocks of ADFS and this server is tolerated when the times in
 * an answer are checked.
 */
const CLOCK_SKEW = 60_000
/** Of somebody in a thousand groups. Anybody may send an answer, and looking through a long one keeps the school waiting. */
const MOST = { tags: 2500, quotes: 5000 }
/** Only these have their attributes counted by the quotes, while the parser takes others too. */
const WELL_FORMED_TAG = /<[^\s"'<>=]+(\s+[^\s"'<>=]+=("[^"<]*"|'[^'<]*'))*\s*[/?]?>/g
const EMAIL_CLAIM = 'http://schemas.xmlsoap.org/ws/2005/05/identity/claims/emailaddress'

/**
 * Signing in at the school's ADFS. Its answer is posted from another site and so brings no cookie: the browser is sent
 * on once more, and only the one that has asked gets in. Pages read the outcome from the address.
 */
export const adfsSignIn = resource({
  'GET /saml/login/alias/adfs': {
    access: 'public',
    outsideRoot: true,
    onlyNavigation: true,
    query: { state: line.default('') },
    answer: async (call) => {
      const { db, now, query, tries } = call
      // Starts are counted per address, not per person, and before any row is written.
      if (!tries.begin(`saml from ${call.address}`, STARTS_PER_ADDRESS, now)) throw refusal(403, 'error.too.many.tries')
      // The underscore is needed because an XML id may not begin with a digit, and a random secret
      // might.
      const [requestId, browser] = [`_${newSecret()}`, newSecret()]
      // The id goes out twice: as RelayState, which comes back as a form field, and as the id of
      // the SAML request, which comes back inside the assertion. The address is made before the
      // row is stored, so unusable metadata leaves no row behind.
      const address = await samlFor(call, requestId).getAuthorizeUrlAsync(requestId, undefined, {})
      // Expired requests are cleared whenever a new one starts, so abandoned sign-ins don't pile
      // up.
      db.run('DELETE FROM saml_request WHERE ends_at <= ?', now)
      const sql = 'INSERT INTO saml_request (id, browser, state, ends_at) VALUES (?, ?, ?, ?)'
      // Teachers come this way, too.
      asSchool(() => db.run(sql, requestId, hashSecret(browser), query.state, now + REQUEST_LASTS))
      // The browser keeps the secret itself, while the store has its hash.
      call.setCookie(BROWSER_COOKIE, browser, { maxAge: REQUEST_LASTS / 1000 })
      return redirectTo(address)
    },
  },
  'POST /saml/login/alias/adfs': {
    access: 'public',
    outsideRoot: true,
    anyOrigin: true,
    limit: 256 * 1024,
    answer: async (call) => {
      const { db, now } = call
      const form = new URLSearchParams(call.text)
      const requestId = form.get('RelayState') ?? ''
      // The same condition serves the SELECT and the UPDATE. `readAnswer` is awaited between them,
      // and meanwhile another post may have answered the request or its time may have run out. The
      // UPDATE then changes no row, and this answer is turned down.
      const isOpen = 'id = ? AND ticket IS NULL AND ends_at > ?'
      const request = db.one<{ state: string }>(`SELECT state FROM saml_request WHERE ${isOpen}`, requestId, now)
      // Without an open request the answer isn't even parsed.
      const identity = request && (await readAnswer(call, requestId, form.get('SAMLResponse') ?? ''))
      const ticket = newSecret()
      const answered = `UPDATE saml_request SET identity = ?, ticket = ? WHERE ${isOpen}`
      // Without an identity the first value is undefined, but then the check below stops before
      // the statement runs.
      const values = [JSON.stringify(identity), hashSecret(ticket), requestId, now]
      if (!identity || !asSchool(() => db.run(answered, ...values)))
        return backToPage({ error: 'BAD_CREDENTIALS' }, request?.state)
      // The ticket leaves in clear in the address, and its hash is stored. Finding the row later
      // means hashing what comes back.
      return redirectTo(`${SAML_PATH}/done?ticket=${ticket}`)
    },
  },
  'GET /saml/login/alias/adfs/done': {
    access: 'public',
    outsideRoot: true,
    onlyNavigation: true,
    query: { ticket: line },
    answer: (call) => {
      const { db, now, query, headers } = call
      // Reading and deleting are one statement, so a ticket works once. It is used up even if the
      // browser turns out to be the wrong one.
      const request = db.one<{ state: string; identity: string; browser: string; endsAt: number }>(
        'DELETE FROM saml_request WHERE ticket = ? RETURNING state, identity, browser, ends_at AS endsAt',
        hashSecret(query.ticket),
      )
      const browser = hashSecret(readCookies(headers.cookie).get(BROWSER_COOKIE) ?? '')
      // An unknown ticket ends here too, as undefined doesn't equal a hash. The deadline is
      // checked again because it runs from the start of the sign-in, not from the answer.
      if (request?.browser !== browser || request.endsAt <= now) return backToPage({ error: 'BAD_CREDENTIALS' })
      const identity: Identity = JSON.parse(request.identity)
      const user = findKnownUser(db, 'ADFS', identity)
      if (!user) {
        // Asked only to pick the message: an account that signs in by password here is told apart
        // from no matching account at all.
        const hasPassword = mustUsePassword(call, 'ADFS', identity)
        return backToPage({ error: hasPassword ? 'ACCOUNT_HAS_PASSWORD' : 'USER_NOT_FOUND' }, request.state)
      }
      try {
        return backToPage({ code: enter(call, user, {}).code }, request.state)
      } catch (error) {
        // A `Refusal` becomes an outcome that the page can show, with missing consent to the terms
        // kept apart. Other errors are real failures and pass on.
        if (!(error instanceof Refusal)) throw error
        const needsConsent = error.keys.includes(MESSAGE_KEYS.termsNotAccepted)
        return backToPage({ error: needsConsent ? 'CONSENT_REQUIRED' : 'BAD_CREDENTIALS' }, request.state)
      }
    },
  },
})

/** What the sign-in window learns of it. Pages take a provider without a key for half set up. */
export function describeAdfs(call: Call) {
  // No ADFS gives an empty list rather than undefined.
  const adfs = findAdfs(call)
  if (!adfs) return []
  const { providerName = 'ADFS', buttonColorCode } = adfs
  const providerURL = call.origin + SAML_PATH
  const authProviderId = PROVIDER_TYPE_IDS.ADFS
  return [{ authProviderId, providerName, clientKey: '', providerURL, buttonColorCode: buttonColorCode || undefined }]
}

/**
 * Built afresh for each step from the stored metadata, so new settings apply to the next call. One
 * address serves as issuer, audience and callback, and has to match what ADFS was told of this
 * school.
 */
function samlFor(call: Call, requestId: string): SAML {
  const adfs = findAdfs(call)
  if (!adfs) throw refusal(409, 'error.login.internal.error')
  const { issuer, entryPoint, certificates } = readMetadata(adfs.metadata)
  const ownName = homeOf(call) + SAML_PATH
  // The signature is demanded on the assertion, not on the response around it. Whatever decides
  // about a sign-in must therefore be read from the assertion.
  return new SAML({
    entryPoint,
    idpIssuer: issuer,
    idpCert: certificates,
    issuer: ownName,
    audience: ownName,
    callbackUrl: ownName,
    wantAssertionsSigned: true,
    wantAuthnResponseSigned: false,
    acceptedClockSkewMs: CLOCK_SKEW,
    identifierFormat: null,
    disableRequestedAuthnContext: true,
    // The library would make up an id of its own; this makes it use the one that is stored.
    generateUniqueId: () => requestId,
    // The requests are in the store, and `readAnswer` looks for the id in the signed part.
    validateInResponseTo: ValidateInResponseTo.never,
  })
}

/** Whom an answer vouches for, if it is signed, meant for this school, and answers this very request. */
async function readAnswer(call: Call, requestId: string, SAMLResponse: string): Promise<Identity | undefined> {
  // Logs the cause and gives undefined, which lets it serve as a return value and as the handler
  // of `catch`.
  const turnDown = (cause: unknown) => void call.log.addSignInFailure('ADFS', cause)
  // The size is judged on the decoded text before the library parses it, since parsing is the
  // costly part.
  if (isTooMuch(Buffer.from(SAMLResponse, 'base64').toString())) return turnDown('The answer is too long.')
  const checked = await samlFor(call, requestId).validatePostResponseAsync({ SAMLResponse }).catch(turnDown)
  if (!checked) return undefined
  const { profile } = checked
  if (!profile?.nameID) return turnDown('The answer has no name id.')
  // RelayState is an ordinary form field that isn't signed. Comparing it with the id inside the
  // assertion ties the answer to the request that was looked up.
  if (answeredRequestOf(profile) !== requestId) return turnDown('The answer belongs to another request.')
  // The first claim that is a string wins, and the name id comes last. A claim with several values
  // arrives as an array and is passed over.
  const email = [profile[EMAIL_CLAIM], profile.email, profile.nameID].find((claim) => typeof claim === 'string')
  return { subject: profile.nameID, verifiedEmail: email, firstName: '', lastName: '' }
}

function isTooMuch(xml: string): boolean {
  // `split` gives one part more than there are separators, so 2499 opening brackets pass and 2500
  // are too many. Likewise 2500 quoted attributes bring 5000 quotes and are refused.
  if (xml.split('<').length > MOST.tags || xml.split(/["']/).length > MOST.quotes) return true
  // Once the well-formed tags are taken out, an opening bracket that is left belongs to a tag
  // whose attributes the quotes didn't count, such as one with an unquoted value.
  return xml.replace(WELL_FORMED_TAG, '').includes('<')
}

function answeredRequestOf(profile: Profile): string | undefined {
  type Confirmation = { SubjectConfirmationData?: { $?: { InResponseTo?: string } }[] }
  const signed: { Assertion?: { Subject?: { SubjectConfirmation?: Confirmation[] }[] } } =
    profile.getAssertion?.() ?? {}
  // If any step of the path is missing the result is undefined, which equals no request id, so the
  // answer is turned down.
  return signed.Assertion?.Subject?.[0]?.SubjectConfirmation?.[0]?.SubjectConfirmationData?.[0]?.$?.InResponseTo
}

function backToPage(outcome: { code: string } | { error: string }, state = '') {
  // An empty state is left out. The parameters are escaped, so a state with `&` in it comes back
  // whole: `mine` gives `/?error=USER_NOT_FOUND&state=mine`.
  return redirectTo(`/?${new URLSearchParams({ ...outcome, ...(state && { state }) })}`)
}
