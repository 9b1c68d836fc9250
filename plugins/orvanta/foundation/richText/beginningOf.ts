/** Opening and closing tags. A page of a table or of coloured words has fewer. */
const MOST_TAGS = 1000
const MOST_LETTERS = 10_000

/** As much of a text's HTML as a small picture of its page can show. */
export function beginningOf(html: string): string {
  let [tags, letters, end] = [0, 0, 0]
  for (const { index, 0: tag } of html.matchAll(/<[^<>]*>/g)) {
    letters += index - end
    if (letters > MOST_LETTERS) break
    end = index + tag.length
    if (++tags === MOST_TAGS) return html.slice(0, end)
  }
  return html.slice(0, end + MOST_LETTERS)
}
