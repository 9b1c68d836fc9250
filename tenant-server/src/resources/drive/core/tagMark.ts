/** A tag as it stands among an entry's words, so that it is found whole and never in a name. */
export function tagMark(tag: string): string {
  return `\u001f${tag.trim()}\u001f`
}
