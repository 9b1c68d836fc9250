import { joinParagraphs as joinClean } from '#foundation/richText/joinParagraphs.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText, withoutSlashes } from '../../richText/cleanRichText.ts'

/** No page sends a longer one. */
const LONGEST_TEXT = 500_000

/** What one window has made of what it had loaded, and what has been stored meanwhile. */
interface Change<Value> {
  /** Older pages don't send it. */
  loaded?: Value
  sent: Value
  stored: Value
}

/** Cleans rich texts, and joins them. */
export function joinParagraphs(ofPage: Change<string>): string {
  const stored = withoutSlashes(ofPage.stored)
  const sent = cleanRichText(ofPage.sent)
  const loaded = ofPage.loaded === undefined ? stored : cleanRichText(ofPage.loaded)
  const joined = joinClean({ loaded, sent, stored })
  if (joined.length > LONGEST_TEXT && joined !== sent) throw refusal(400, 'error.request.too.large')
  return joined
}

/** Joins two choices out of one list: each adds and takes away what it has changed. */
export function joinChoices<Id extends string>({ loaded, sent, stored }: Change<readonly Id[]>): Id[] {
  if (!loaded) return [...sent]
  const taken = new Set(loaded.filter((id) => !sent.includes(id)))
  return [...new Set([...stored.filter((id) => !taken.has(id)), ...sent.filter((id) => !loaded.includes(id))])]
}
