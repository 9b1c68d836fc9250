import { namesOf } from '#foundation/constants/namesOf.ts'

/** The keys and limits of the way in from a teacher's Google Drive. */
export const GOOGLE_DRIVE_APP_CONSTANTS = {
  FILE_TYPES: namesOf('LESSON', 'ASSESSMENT', 'LEARNINGACTIVITY'),
  /** The cookies that hold the school last chosen, and the list of all that were. */
  OV_GDRIVE_TENANT: 'OV_GDRIVE_TENANT',
  OV_COOKIE_TENANT_URLS: 'orvanta.kestrion.tenantUrls',
  EXISTING_USER_LOGGED_IN: 'success.oauth.existing.user.logged.in',
  NEW_USER: 'success.oauth.new.user.proceed.to.registration',
  TERMS_AND_CONDITIONS_REQUIRED: 'CONSENT_REQUIRED',
  GOOGLE_FOLDER_NOT_FOUND: 'error.google.folder.not.found',
  DRIVE_APP_UNKNOWN_ERROR: 'error.drive.app.unknown.error',
  MAX_TENANTS: 4,
  /** The key of the folder's id in the address. */
  GOOGLE_FOLDER_ID: 'google-folder-id',
} as const
