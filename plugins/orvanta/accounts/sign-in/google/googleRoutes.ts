import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { HashState } from '#foundation/utils/HashState.ts'

const { GOOGLE_FOLDER_ID } = GOOGLE_DRIVE_APP_CONSTANTS

/** Marks the error page's address when it is the folder that is missing. */
export const FOLDER_NOT_FOUND = 'google-folder-not-found'

/** The Google folder that the page was opened for; the empty text stands for the top of the drive. */
export const readFolderId = (): string => String(HashState.get(GOOGLE_FOLDER_ID) ?? '')

/** A route or an address, for that same folder. */
export function withFolder(path: string): string {
  const folderId = readFolderId()
  return folderId ? `${path}/${GOOGLE_FOLDER_ID}=${folderId}` : path
}
