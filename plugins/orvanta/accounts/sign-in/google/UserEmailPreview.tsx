/*
 * Names the signed-in user and links to the back-end's Google logout, passing the current folder
 * along.
 */
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DEVELOPMENT_BACKEND_URL } from '#foundation/rest/deployment.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { REST_ROOT } from '#tenant-server/contract/paths.ts'
import { readFolderId } from './googleRoutes.ts'

/** Who is signed in, and the way out for anybody else. */
export function UserEmailPreview() {
  const { structure, notYouBtn } = lang.google.userEmail
  const base = (['', 'localhost'].includes(location.hostname) && DEVELOPMENT_BACKEND_URL) || location.origin
  // Encoded, so that an id holding `&` or `=` can't break the query.
  const folder = `${GOOGLE_DRIVE_APP_CONSTANTS.GOOGLE_FOLDER_ID}=${encodeURIComponent(readFolderId())}`
  return (
    <p className="user-email-preview-jsx ov-account-page__aside">
      {stringFormat(structure, UserStore.userLoginId() || UserStore.user?.id || '')}{' '}
      <a className="not-you-btn" href={`${base}${REST_ROOT}/drive/google/logout?${folder}`}>
        {notYouBtn}
      </a>
    </p>
  )
}
