import { isDeepStrictEqual } from 'node:util'
import type { UserCall } from './OutsideSource.ts'

type Keeping = Pick<UserCall, 'db' | 'vault' | 'user'>

/** What the user's connection to a source keeps, as `saveConnection` was given it. */
export function findConnection<Secret>({ db, vault, user }: Keeping, sourceType: string): Secret | undefined {
  const sql = 'SELECT secret FROM drive_connection WHERE account_id = ? AND source_type = ?'
  const secret = db.value<string>(sql, user.id, sourceType)
  return secret === undefined ? undefined : JSON.parse(vault.unseal(secret))
}

export function saveConnection({ db, vault, user }: Keeping, sourceType: string, secret: object): void {
  db.run(
    'INSERT OR REPLACE INTO drive_connection (account_id, source_type, secret) VALUES (?, ?, ?)',
    user.id,
    sourceType,
    vault.seal(JSON.stringify(secret)),
  )
}

/** Keeps what the source has renewed, unless the user has ended the connection meanwhile, or connected it anew. */
export function renewConnection(keeping: Keeping, sourceType: string, held: object, renewed: object): void {
  if (isDeepStrictEqual(findConnection(keeping, sourceType), held)) saveConnection(keeping, sourceType, renewed)
}

export function removeConnection({ db, user }: Keeping, sourceType: string): void {
  db.run('DELETE FROM drive_connection WHERE account_id = ? AND source_type = ?', user.id, sourceType)
}
