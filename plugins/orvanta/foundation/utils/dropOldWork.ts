import { LegacyStorageHelper as storage } from './StorageHelper.ts'
import { schoolNow } from './schoolTime.ts'

/** By then every class session is over. */
const LONGEST_CLASS = 12 * 60 * 60_000
/** Drawings are long, and a browser has little room. */
const MOST = 20

interface Bounds {
  /** In milliseconds. */
  longest?: number
  most?: number
  /** The others stay, however old they are. */
  isMeant?: (key: string) => boolean
}

/**
 * Clears the device of what people have left there for as long as a class may last, unless another time is named. Until
 * then it is theirs: another child may be in another class in the next tab. `kind` is how the keys begin.
 */
export function dropOldWork(
  kind: string,
  { longest = LONGEST_CLASS, most = MOST, isMeant = () => true }: Bounds = {},
): void {
  const index = `found/${kind}`
  const now = schoolNow()
  const still: Record<string, number> = {}
  const found = storage.getValue<Record<string, number>>(index) ?? {}
  const keys = Object.keys(localStorage).filter((key) => key.startsWith(kind) && isMeant(key))
  const latestFirst = keys.map((key) => ({ key, since: found[key] ?? now })).sort((a, b) => b.since - a.since)
  for (const [place, { key, since }] of latestFirst.entries()) {
    if (place >= most || Math.abs(now - since) > longest) storage.removeValue(key)
    else still[key] = since
  }
  if (Object.keys(still).length > 0) storage.setValue(index, still)
  else storage.removeValue(index)
}
