import { diff3Merge } from 'node-diff3'
import { hasWithin, joinPieces, joinWhole, Patience } from './joinText.ts'

/** The work of joining two versions of a short paragraph, as `Patience` counts it. */
const SHORT_PARAGRAPH = 2000
const BLOCK_END = /^<\/(?:p|h\d|ul|ol|table|blockquote|pre|figure)>$/
/** What a text has beside its words. */
const EMBEDDED = /^<(?:img|audio|source|a)\s/i
/** An editor writes them without a slash, the school with one. */
const WITHOUT_END = /^<(?:br|img|hr|col|input|source)\b/i
const BREAK = /^<\/?(?:p|div|br|li|h\d|t[dhr]|blockquote|pre|figure)[\s/>]/i

/** What one window has made of what it had loaded, and what has been stored meanwhile. */
export interface Versions {
  loaded: string
  sent: string
  stored: string
}

/**
 * Joins rich texts, paragraph by paragraph and then word by word. Where both have changed the same words, both versions of
 * the paragraph stay, unless one only goes on from the other. Of texts that take too long, too. A page shows by it what the
 * school will make of its change.
 */
export function joinParagraphs({ loaded, sent, stored }: Versions, patience = new Patience('school')): string {
  if (stored === loaded || stored === sent) return sent
  const [a, o, b] = [toParagraphs(sent), toParagraphs(loaded), toParagraphs(stored)]
  const regions: { ok?: string[]; conflict?: Region }[] = patience.lastsToCompare(o, a, b)
    ? diff3Merge(a, o, b)
    : [{ conflict: { a, o, b } }]
  return regions.flatMap(({ ok, conflict }) => ok ?? joinRegion(conflict!, patience)).join('')
}

interface Region {
  a: string[]
  o: string[]
  b: string[]
}

/** Neighbours that were changed come as one region. */
function joinRegion({ a: sent, o: loaded, b: stored }: Region, patience: Patience): string[] {
  const joined = loaded.length > 0 && joinPieces(loaded, sent, stored, patience)
  if (joined) return joined
  if (sent.length === loaded.length && stored.length === loaded.length)
    return loaded.flatMap((paragraph, place) => joinVersions([paragraph, sent[place]!, stored[place]!], patience))
  const added = contentOf(loaded.join('')) === '' && joinAdded(sent, stored, patience)
  if (added) return added
  const versions = joinVersions([loaded.join(''), sent.join(''), stored.join('')], patience)
  if (versions.length < 2) return versions
  // Paragraphs that one has left alone are in the other version, or were deleted there.
  const before = new Set(loaded)
  return [...stored, ...sent.filter((paragraph) => !before.has(paragraph))]
}

/** New paragraphs that both have, each going on from the other's: they were begun on one page and continued on two. */
function joinAdded(sent: string[], stored: string[], patience: Patience): string[] | undefined {
  if (sent.length !== stored.length) return undefined
  const pairs = sent.map((paragraph, place) => joinVersions(['', paragraph, stored[place]!], patience))
  return pairs.every(({ length }) => length === 1) ? pairs.flat() : undefined
}

function joinVersions([loaded, sent, stored]: [string, string, string], patience: Patience): string[] {
  if (stored === loaded || stored === sent) return [sent]
  if (sent === loaded) return [stored]
  if (!patience.lasts(SHORT_PARAGRAPH + stored.length + sent.length)) return [stored, sent]
  const [there, here] = [contentOf(stored), contentOf(sent)]
  if (hasWithin(here, there, patience)) return [sent]
  if (hasWithin(there, here, patience)) return [stored]
  const joined = loaded && joinWhole(loaded, sent, stored, patience)
  if (joined) return [joined]
  // Whoever has only deleted has written nothing that could get lost.
  const before = contentOf(loaded)
  if (isWithoutNew(here, before)) return [stored]
  return isWithoutNew(there, before) ? [sent] : [stored, sent]
}

/** Whether all words of a text stood in the earlier one, in that order. */
function isWithoutNew(text: string, before: string): boolean {
  const left = text.split(' ')
  let place = 0
  for (const word of before.split(' ')) if (word === left[place]) place += 1
  return place === left.length
}

/** The words of a text, with its pictures, sounds and links. */
function contentOf(html: string): string {
  const text = html.replace(/<[^>]*>/g, (tag) => (EMBEDDED.test(tag) ? tag : BREAK.test(tag) ? ' ' : ''))
  return text.replace(/\s+/g, ' ').trim()
}

/** What stands in a list, a table or a quotation comes with it: its pieces are no whole HTML. */
function toParagraphs(html: string): string[] {
  const paragraphs = ['']
  let depth = 0
  for (const piece of html.match(/<[^>]*>|[^<]+/g) ?? []) {
    paragraphs.push(paragraphs.pop() + piece)
    if (piece.startsWith('</')) depth -= 1
    else if (piece.startsWith('<') && !WITHOUT_END.test(piece)) depth += 1
    if (depth === 0 && BLOCK_END.test(piece)) paragraphs.push('')
  }
  return paragraphs.filter(Boolean)
}
