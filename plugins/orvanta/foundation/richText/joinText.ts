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
  settle: (clash: Versions) => string | undefined = keepBoth,
): string | undefined {
  const regions = compare({ loaded: toPieces(loaded), sent: toPieces(sent), stored: toPieces(stored) })
  const parts = regions.map(({ joined, clash }) =>
    clash
      ? settle({ loaded: clash.loaded.join(''), sent: clash.sent.join(''), stored: clash.stored.join('') })
      : joined!.join(''),
  )
  const text = parts.join('')
  return !parts.includes(undefined) && isBalanced(text) ? text : undefined
}

/** The sent change, where what it has changed still stands among other changes. */
export function changeStanding({ loaded, sent, stored }: Versions): string | undefined {
  return loaded.trim() && stored.includes(loaded) ? stored.replace(loaded, () => sent) : undefined
}

/** What goes on from the other version stands for both, and what both have added stands one behind the other. */
function keepBoth(clash: Versions): string | undefined {
  const { loaded, sent, stored } = clash
  if (stored && sent.includes(stored)) return sent
  if (sent && stored.includes(sent)) return stored
  const changed = changeStanding({ loaded, sent: stored, stored: sent }) ?? changeStanding(clash)
  if (changed !== undefined) return changed
  if (loaded.trim() && sent && stored) return undefined
  const wouldStick = /[^\s>]$/.test(stored) && /^[^\s<]/.test(sent)
  return wouldStick ? undefined : stored + sent
}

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
