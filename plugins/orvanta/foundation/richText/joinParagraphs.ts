import { compare, joinWords, type Versions } from './joinText.ts'

const BLOCK_END = /^<\/(?:p|h\d|ul|ol|table|blockquote|pre|figure)>$/
/** With a slash in older texts. */
const WITHOUT_END = /^<(?:br|img|hr|col|input|source)\b/i
const EMPTY = '<p></p>'
/** Neighbouring paragraphs that are joined one by one. Nobody writes more of them anew by hand. */
const MOST_PAIRS = 500

/**
 * Joins rich texts, paragraph by paragraph and then word by word. Where both have changed the same words, both versions of
 * the paragraph stay. A page shows by it what the school will make of its change.
 */
export function joinParagraphs({ loaded, sent, stored }: Versions): string {
  if (stored === loaded || stored === sent) return sent
  const regions = compare({ loaded: toParagraphs(loaded), sent: toParagraphs(sent), stored: toParagraphs(stored) })
  return regions.flatMap(({ joined, clash }) => joined ?? joinRegion(clash!)).join('')
}

/** Neighbours that were changed come as one region. */
function joinRegion({ loaded, sent, stored }: Versions<string[]>): string[] {
  const arePairs = sent.length === stored.length && (loaded.length === sent.length || loaded.length === 0)
  if (arePairs && sent.length <= MOST_PAIRS)
    return sent.flatMap((paragraph, at) =>
      joinParagraph({ loaded: loaded[at] ?? EMPTY, sent: paragraph, stored: stored[at]! }),
    )
  const joined = joinWords({ loaded: loaded.join(''), sent: sent.join(''), stored: stored.join('') })
  // Paragraphs that one has left alone are in the other version, or were deleted there.
  const before = new Set(loaded)
  return joined === undefined ? [...stored, ...sent.filter((paragraph) => !before.has(paragraph))] : [joined]
}

function joinParagraph(versions: Versions): string[] {
  const { loaded, sent, stored } = versions
  if (stored === loaded || stored === sent) return [sent]
  if (sent === loaded) return [stored]
  const joined = joinWords(versions)
  return joined === undefined ? [stored, sent] : [joined]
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
