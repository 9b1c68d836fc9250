import { namesOf } from '#foundation/constants/namesOf.ts'

/** Why a sign-in at a provider has failed. Their texts stand under the same names. */
export const SSO_ERROR_CODES = namesOf(
  'NO_PROVIDERS',
  'NO_CLIENT_ID',
  'NO_ACCRETION',
  'POPUP_BLOCKED',
  'NO_BROKERAGE_WINDOW',
  'INCOMPLETE_ACCRETION',
  'POLL_TIMEOUT',
  'PING_FAILED',
  'UNREGISTERED_CLIENT',
  'PROVIDER_UNAVAILABLE',
  'BAD_ACCRETION',
  'BAD_CREDENTIALS',
  'CONSENT_REQUIRED',
  'USER_NOT_FOUND',
  'NO_AUTO_REGISTRATION',
  'WRONG_ROLE',
  'USER_CANCELLED',
  'OAUTH_REGISTRATION_DISABLED',
  'ACCOUNT_HAS_PASSWORD',
  'INTERNAL_ERROR',
)
