import { createHash } from 'node:crypto'
import { basename } from 'node:path'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { workingFor } from '../../work/workingFor.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { isLight } from './isLight.ts'
import { type Content, findFile, insertFile, NO_BYTES, type StoredFile } from './records.ts'
import { shownPicture } from './shownPicture.ts'

const PREFIX = 'web-'

const LIMITS = { timeout: 20_000, limit: 20 * 1024 * 1024 }
/** Milliseconds. */
const SLOW = 3000
/**
 * Of one learner within some minutes. A browser has no more connections to the school, and would wait on them for one picture
 * after the other.
 */
const MOST_SLOW = 6
/** For so long nobody waits again for what didn't come. */
const GIVEN_UP = 10 * 60_000

interface Fetches {
  running: Map<string, Promise<void>>
  /** Until when, by the id of a file. */
  givenUp: Map<string, number>
}

const fetches = new WeakMap<Store, Fetches>()

/** A picture that a learner has found on the web. Whoever has its address may see it there, too. */
export const isOfWeb = ({ id }: Pick<StoredFile, 'id'>): boolean => id.startsWith(PREFIX)

/**
 * Where pages load a picture of the web that a learner shows others: as a file of the school. It is fetched when it
 * is first asked for, and stays for as long as something names it. Each learner has their own, as nobody else is to go without
 * it when they have sent too much.
 */
export function addWebPicture({ db, user, now }: Reader, url: string): string {
  const id = PREFIX + createHash('sha256').update(`${user?.id} ${url}`).digest('hex')
  const file = {
    id,
    hash: NO_BYTES,
    type: 'text/plain',
    size: 0,
    name: url,
    ownerId: user?.id ?? null,
    isPublic: false,
  }
  if (!findFile(db, id)) {
    // A short text may name thousands.
    spendOnFiles({ db, user, now }, 0)
    insertFile(db, { ...file, createdAt: now })
  }
  return downloadPath(id)
}

/** The file with its bytes, also when they are still to be fetched. */
export async function whenFetched(call: Call, file: StoredFile): Promise<StoredFile> {
  const { db, user, now, tries } = call
  const { running, givenUp } = fetches.get(db) ?? { running: new Map(), givenUp: new Map() }
  fetches.set(db, { running, givenUp })
  if (!isOfWeb(file) || (file.hash !== NO_BYTES && !running.has(file.id))) return file
  const owner = file.ownerId ?? ''
  const slow = `slow pictures of ${owner}`
  const isTooSlow = user?.id !== owner && tries.countOf(slow, now) >= MOST_SLOW
  if (isTooSlow || (givenUp.get(file.id) ?? 0) > now) throw missing()

  const start = performance.now()
  const end = () => {
    running.delete(file.id)
    if (performance.now() - start > SLOW) tries.add(slow, now)
  }
  const fetching = running.get(file.id) ?? fetchPicture(call, file).finally(end)
  running.set(file.id, fetching)
  try {
    await fetching
  } catch (error) {
    if (givenUp.size > 10_000) givenUp.clear()
    givenUp.set(file.id, now + GIVEN_UP)
    throw error
  }
  return findFile(db, file.id) ?? file
}

const missing = () => refusal(400, 'error.resource.not.found').at('resourceId')

/** Whoever looks first, it is the work of the learner who has shown it, and counts as sent by them. */
function fetchPicture(
  { db, files, fetchOutside, now, headers }: Call,
  { id, name: url, ownerId }: StoredFile,
): Promise<void> {
  const owner = ownerId ? { id: ownerId, type: 'STUDENT' as const } : undefined
  const hold = ({ hash, type }: Content, name: string) =>
    db.run('UPDATE resource_file SET hash = ?, type = ?, name = ? WHERE id = ?', hash, type, name, id)
  return workingFor.run({ name: ownerId ?? undefined, isStaff: false }, async () => {
    spendOnFiles({ db, user: owner, now }, 0)
    // Many sites show their pictures to browsers alone.
    const { 'user-agent': browser = 'Orvanta' } = headers
    const { status, pieces } = await fetchOutside(url, {
      ...LIMITS,
      headers: { 'User-Agent': browser, Accept: 'image/*' },
    })
    if (status !== 200) throw missing()
    const received = await files.receive(pieces, basename(new URL(url).pathname) || 'picture')
    try {
      if (!received.type.startsWith('image/')) throw refusal(400, MESSAGE_KEYS.fileOfWrongType)
      spendOnFiles({ db, user: owner, now }, received.size)
      files.fill(id, received)
    } finally {
      await files.discard(received)
    }
    // What is heavy doesn't stay: the file may go where no school draws it.
    const shown = (await isLight(files, received)) ? received : await shownPicture({ db, files }, received)
    if (shown) hold(shown, received.name)
    else {
      hold({ hash: NO_BYTES, type: '' }, url)
      throw missing()
    }
  })
}
