import { diff3Merge } from 'node-diff3'

/** What one has made of what was loaded, and what has been stored meanwhile. */
export interface Versions<Text = string> {
  loaded: Text
  sent: Text
  stored: Text
}

/** Words and spaces of five pages, or as many paragraphs. */
export const MOST_COMPARED = 5000

interface Region {
  /** What both agree on, or only one has changed. */
  joined?: string[]
  /** What both have changed. */
  clash?: Versions<string[]>
}

/** Longer lists count as changed whole: comparing them would keep others waiting. */
export function compare({ loaded, sent, stored }: Versions<string[]>): Region[] {
  if (Math.max(loaded.length, sent.length, stored.length) > MOST_COMPARED) return [{ clash: { loaded, sent, stored } }]
  return diff3Merge(sent, loaded, stored).map(({ ok, conflict }) =>
    conflict ? { clash: { loaded: conflict.o, sent: conflict.a, stored: conflict.b } } : { joined: ok },
  )
}

/**
 * A text with both changes, word by word. Where both have changed the same words, `settle` says what stands there. Nothing
 * if it can't, or if that would break the text's HTML.
 */
export function joinWords(
  { loaded, sent, stored }: Versions,
  settle: (clash: Versions<string[]>) => string[] | undefined = keepBoth,
): string | undefined {
  const regions = compare({ loaded: toPieces(loaded), sent: toPieces(sent), stored: toPieces(stored) })
  const parts = regions.map(({ joined, clash }) => joined ?? settle(clash!))
  const text = parts.flat().join('')
  return !parts.includes(undefined) && isBalanced(text) ? text : undefined
}

/** The sent change, where what it has changed still stands among other changes, or only touches them. */
export function changeStanding({ loaded, sent, stored }: Versions<string[]>): string[] | undefined {
  if (isBlank(loaded)) return undefined
  const place = findWithin(stored, loaded)
  if (place < 0) return joinNeighbours(loaded, sent, stored) ?? joinNeighbours(loaded, stored, sent)
  return stored.toSpliced(place, loaded.length, ...sent)
}

/** Both changes, if one is of the first pieces alone and the other of those behind them. */
function joinNeighbours(loaded: string[], first: string[], last: string[]): string[] | undefined {
  const differs = loaded.findIndex((piece, at) => piece !== last[at])
  const rest = differs < 0 ? [] : loaded.slice(differs)
  const end = first.length - rest.length
  const isKept = end >= 0 && rest.every((piece, at) => piece === first[end + at])
  return isKept ? [...first.slice(0, end), ...last.slice(loaded.length - rest.length)] : undefined
}

/** What goes on from the other version stands for both, and what both have added stands one behind the other. */
function keepBoth(clash: Versions<string[]>): string[] | undefined {
  const { loaded, sent, stored } = clash
  if (goesOnFrom(sent, stored)) return sent
  if (goesOnFrom(stored, sent)) return stored
  const changed = changeStanding({ loaded, sent: stored, stored: sent }) ?? changeStanding(clash)
  if (changed) return changed
  if (!isBlank(loaded) && sent.length > 0 && stored.length > 0) return undefined
  const wouldStick = /[^\s>]$/.test(stored.at(-1) ?? '') && /^[^\s<]/.test(sent[0] ?? '')
  return wouldStick ? undefined : [...stored, ...sent]
}

/** Whether a text has all of another: as its beginning, maybe of a word, or somewhere as whole words. */
function goesOnFrom(text: string[], other: string[]): boolean {
  return other.length > 0 && (text.join('').startsWith(other.join('')) || findWithin(text, other) >= 0)
}

function findWithin(text: string[], some: string[]): number {
  return text.findIndex((_, place) => some.every((piece, at) => piece === text[place + at]))
}

const isBlank = (pieces: string[]) => !pieces.some((piece) => piece.trim())

/** Tags, words, and the signs and spaces between them. */
function toPieces(html: string): string[] {
  return html.match(/<[^<>]*>|&\w+;|\s+|[^\s\p{P}<&]+|./gu) ?? []
}

function isBalanced(html: string): boolean {
  const open: string[] = []
  for (const [, slash, name = ''] of html.matchAll(/<(\/?)([\w-]+)[^<>]*>/g)) {
    if (/^(br|img|hr|col|input|source)$/i.test(name)) continue
    if (!slash) open.push(name)
    else if (open.pop() !== name) return false
  }
  return open.length === 0
}
