/** A text as searching and sorting compare it: without case and accents. */
export function fold(text: string): string {
  return text
    .normalize('NFKD')
    .replace(/\p{Mn}/gu, '')
    .toLowerCase()
}

/** A tag as it stands among an entry's words, so that it is found whole and never in a name. */
export function tagMark(tag: string): string {
  return `\u001f${tag.trim()}\u001f`
}
