import type { Store } from '../../store/Store.ts'
import type { FileReader } from '../files/grounds.ts'
import { findDeviceMembers } from '../sessions/devices.ts'

/** Bytes of a class session's photos at once: ten times those of a class in which everybody sends their largest. */
const MOST_COMING = 2_000_000_000

interface Coming {
  sessionToken: string
  userToken: string
  bytes: number
  breakOff: () => void
}

/** The latest last. */
const photos = new WeakMap<Store, Set<Coming>>()

/**
 * Keeps room for a learner's photo as soon as it begins to come, until what it gives is called: a script would leave thousands half
 * sent. When there is too little, whoever has most on the way loses the first of theirs.
 */
export function expectPhoto(sender: FileReader, bytes: number, breakOff: () => void): () => void {
  const [learner] = findDeviceMembers(sender)
  // Strangers are few at once, and hear that they have no place once their file has come.
  if (!learner) return () => {}
  const { sessionToken, userToken } = learner
  const all = photos.get(sender.db) ?? new Set()
  photos.set(sender.db, all)
  const photo = { sessionToken, userToken, bytes, breakOff }
  all.add(photo)
  for (let tooMany = findTooMany(all, sessionToken); tooMany; tooMany = findTooMany(all, sessionToken)) {
    all.delete(tooMany)
    tooMany.breakOff()
  }
  return () => all.delete(photo)
}

function findTooMany(all: Iterable<Coming>, sessionToken: string): Coming | undefined {
  const sizes = new Map<string, number>()
  const inSession = Array.from(all).filter((one) => one.sessionToken === sessionToken)
  for (const { userToken, bytes } of inSession) sizes.set(userToken, (sizes.get(userToken) ?? 0) + bytes)
  const sum = Array.from(sizes.values()).reduce((total, size) => total + size, 0)
  const most = Math.max(...sizes.values())
  return sum > MOST_COMING ? inSession.find(({ userToken }) => sizes.get(userToken) === most) : undefined
}
