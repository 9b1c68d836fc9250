import { createHash } from 'node:crypto'
import { basename } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { downloadPath, WEB_PICTURE } from '#drive/services/fileAddresses.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { workingFor } from '../../work/workingFor.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { type Content, findFile, insertFile, NO_BYTES, type StoredFile } from './records.ts'
import { shownPicture } from './shownPicture.ts'

const LIMITS = { timeout: 60_000, limit: 20 * 1024 * 1024 }
/**
 * Milliseconds after which a page's other requests have their turn. Browsers have six connections to the school: few pictures
 * hold up nobody, and the more there are the shorter each waits. Shorter still, a class would keep the school busy with asking.
 */
const [LONGEST_STEP, SHORTEST_STEP, SHARED_STEP] = [1000, 250, 3000]
/** For so long nobody asks again for what didn't come. */
const GIVEN_UP = 60_000

interface Fetches {
  running: Map<string, { ownerId: string | null; fetching: Promise<void> }>
  /** Until when, by the id of a file. */
  givenUp: Map<string, number>
}

const fetches = new WeakMap<Store, Fetches>()

/** A picture that a learner has found on the web. Whoever has its address may see it there, too. */
export const isOfWeb = ({ id }: Pick<StoredFile, 'id'>): boolean => id.startsWith(WEB_PICTURE)

/**
 * Where pages load a picture of the web that a learner shows others: as a file of the school. It is fetched when it
 * is first asked for, and stays for as long as something names it. Each learner has their own, as nobody else is to go without
 * it when they have sent too much.
 */
export function addWebPicture({ db, user, now }: Reader, url: string): string {
  const id = WEB_PICTURE + createHash('sha256').update(`${user?.id} ${url}`).digest('hex')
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
    insertFile(db, { ...file, createdAt: now })
  }
  return downloadPath(id)
}

/** The file with its bytes. Nothing while they are on their way: a browser that is sent to the same address waits on. */
export async function whenFetched(call: Call, file: StoredFile): Promise<StoredFile | undefined> {
  const { db, now } = call
  const known = fetches.get(db) ?? { running: new Map(), givenUp: new Map() }
  fetches.set(db, known)
  const { running, givenUp } = known
  const { id, hash, ownerId } = file
  if (!isOfWeb(file) || (hash !== NO_BYTES && !running.has(id))) return file
  if ((givenUp.get(id) ?? 0) > now) throw missing()

  const coming = Array.from(running.values()).filter((one) => one.ownerId === ownerId).length
  if (!running.has(id)) running.set(id, { ownerId, fetching: beginFetch(call, file, known) })
  const step = Math.max(SHORTEST_STEP, Math.min(LONGEST_STEP, SHARED_STEP / coming))
  await Promise.race([running.get(id)?.fetching, setTimeout(step)])
  return running.has(id) ? undefined : (findFile(db, id) ?? file)
}

function beginFetch(call: Call, file: StoredFile, { running, givenUp }: Fetches): Promise<void> {
  const start = performance.now()
  const fetching = fetchPicture(call, file)
    .catch((error) => {
      if (givenUp.size > 10_000) givenUp.clear()
      givenUp.set(file.id, call.now + performance.now() - start + GIVEN_UP)
      throw error
    })
    .finally(() => running.delete(file.id))
  // Whoever looks hears of it, and perhaps nobody does any more.
  fetching.catch(() => {})
  return fetching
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
    // Many sites show their pictures to browsers alone.
    const { 'user-agent': browser = 'Orvanta', 'accept-language': languages = 'en' } = headers
    const { status, pieces } = await fetchOutside(url, {
      ...LIMITS,
      headers: { 'User-Agent': browser, Accept: 'image/*,*/*;q=0.8', 'Accept-Language': languages },
    })
    if (status !== 200) throw missing()
    // As it comes, and also if it is no picture: a few short requests could fill the school's line all day.
    const counted = async function* () {
      for await (const piece of pieces) {
        spendOnFiles({ db, user: owner, now }, piece.length)
        yield piece
      }
    }
    const received = await files.receive(counted(), basename(new URL(url).pathname) || 'picture')
    try {
      if (!received.type.startsWith('image/')) throw refusal(400, MESSAGE_KEYS.fileOfWrongType)
      files.fill(id, received)
    } finally {
      await files.discard(received)
    }
    // What is heavy doesn't stay: the file may go where no school draws it.
    const shown = await shownPicture({ db, files }, received).catch(() => undefined)
    if (shown) hold(shown, received.name)
    else {
      hold({ hash: NO_BYTES, type: '' }, url)
      throw missing()
    }
  })
}
