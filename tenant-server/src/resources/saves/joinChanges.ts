import { diff3Merge } from 'node-diff3'
import { plainText } from '#question-types/rules/plainText.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'

/** What one window has made of what it had loaded, and what has been stored meanwhile. */
interface Change<Value> {
  /** Older pages don't send it. */
  loaded?: Value
  sent: Value
  stored: Value
}

/**
 * Cleans and joins rich texts paragraph by paragraph. Where both have changed the same one, both versions stay, unless one only goes
 * on from the other.
 */
export function joinParagraphs({ stored, ...ofPage }: Change<string>): string {
  const sent = cleanRichText(ofPage.sent)
  const loaded = ofPage.loaded === undefined ? stored : cleanRichText(ofPage.loaded)
  if (stored === loaded || stored === sent) return sent
  const regions = diff3Merge(toParagraphs(sent), toParagraphs(loaded), toParagraphs(stored))
  return regions.flatMap(({ ok, conflict }) => ok ?? joinRegion(conflict!)).join('')
}

/** Joins two choices out of one list: each adds and takes away what it has changed. */
export function joinChoices({ loaded, sent, stored }: Change<readonly string[]>): string[] {
  if (!loaded) return [...sent]
  const taken = new Set(loaded.filter((id) => !sent.includes(id)))
  return [...new Set([...stored.filter((id) => !taken.has(id)), ...sent.filter((id) => !loaded.includes(id))])]
}

/** Neighbours that were changed come as one region: what only one side has changed is taken from that. */
function joinRegion({ a: sent, o: loaded, b: stored }: { a: string[]; o: string[]; b: string[] }): string[] {
  if (sent.length === loaded.length && stored.length === loaded.length) {
    return loaded.flatMap((paragraph, place) => {
      const [here, there] = [sent[place]!, stored[place]!]
      if (here === paragraph) return there
      return there === paragraph ? here : joinVersions(there, here)
    })
  }
  const isNew = (paragraph: string) => !loaded.includes(paragraph)
  const kept = stored.filter((paragraph) => isNew(paragraph) || sent.includes(paragraph))
  return [joinVersions(kept.join(''), sent.filter(isNew).join('')).join('')]
}

function joinVersions(stored: string, sent: string): string[] {
  const [there, here] = [plainText(stored), plainText(sent)]
  if (here.includes(there)) return [sent]
  return there.includes(here) ? [stored] : [stored, sent]
}

function toParagraphs(html: string): string[] {
  return html.split(/(?<=<\/(?:p|h\d|ul|ol|table|blockquote|pre|figure)>)/)
}
