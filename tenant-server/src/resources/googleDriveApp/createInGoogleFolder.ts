/*
 * Decides which types of item a user may make from a Google folder, and makes one. Two places are
 * written in turn: a file in Google that carries the new item's id, then the entry and its first
 * content in the server's own database. `createInGoogleFolder` checks no permission itself, so its
 * caller has to ask `fileTypesFor` first.
 */
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { User } from '../../auth/users.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { kinds } from '../drive/kinds.ts'
import { type AskCloud, GOOGLE_FILES } from '../drive/outside/cloudApis.ts'
import { firstTitles } from '../lessons/firstTitles.ts'

const { FILE_TYPES, GOOGLE_FOLDER_NOT_FOUND, DRIVE_APP_UNKNOWN_ERROR } = GOOGLE_DRIVE_APP_CONSTANTS

/**
 * A type that isn't named here needs no permission of its own.
 */
const NEEDED: Record<string, PermissionCode> = { LESSON: 'LESSON_ACCESS', ASSESSMENT: 'ASSESSMENT_ACCESS' }

/** What this user can make from a Google folder. */
export function fileTypesFor({ permissions }: User): string[] {
  const isAllowed = (type: string) => !NEEDED[type] || permissions.includes(NEEDED[type])
  return Object.values(FILE_TYPES).filter((type) => kinds()[type]?.createEmpty && isAllowed(type))
}

/** The item is kept here. The Google folder gets a shortcut to it first, so that a lost folder leaves nothing. */
export async function createInGoogleFolder(
  actor: Actor,
  ask: AskCloud,
  { objectType, name, googleFolderId }: { objectType: string; name: string; googleFolderId?: string },
): Promise<Entry> {
  // Chosen before either side is written, because the shortcut and the entry must carry the same
  // id.
  const objectId = actor.newId()
  // `||` sends an empty folder id to 'root' too, not only a missing one.
  const answer = await ask(GOOGLE_FILES, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      name,
      mimeType: 'application/vnd.google-apps.drive-sdk',
      parents: [googleFolderId || 'root'],
      appProperties: { objectType, objectId },
    }),
  })
  await answer.bytes()
  if (answer.status === 404) throw refusal(400, GOOGLE_FOLDER_NOT_FOUND)
  // A connection that was made for browsing alone may not write.
  if (answer.status === 403) throw refusal(400, 'error.invalid.oauthAccessToken')
  // Up to here nothing has been written on this server, so each refusal leaves its database as it
  // was.
  if (answer.status !== 200) throw refusal(409, DRIVE_APP_UNKNOWN_ERROR)
  // Loaded beforehand, since the callback below runs without awaiting anything.
  const titles = await firstTitles(languageOf(actor.headers ?? {}))
  return actor.db.together(() => {
    const entry = addEntry(actor, { objectType, objectId, name })
    kinds()[objectType]?.createEmpty?.(actor, entry, titles)
    return entry
  })
}
