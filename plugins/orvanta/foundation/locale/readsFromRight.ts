const RIGHT_TO_LEFT = /[\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}\p{sc=Thaana}\p{sc=Nko}\p{sc=Adlam}]/u

export const hasRightToLeft = (text: string): boolean => RIGHT_TO_LEFT.test(text)

/** By its first letter, as browsers do; nothing for a text without letters. */
export function beginsFromRight(text: string): boolean | undefined {
  const first = /\p{L}/u.exec(text)?.[0]
  return first === undefined ? undefined : RIGHT_TO_LEFT.test(first)
}

/**
 * The same for its reader, who takes "ABC مثلث" for an Arabic sentence although it begins with a Latin name. In an Arabic
 * list, one Arabic word is enough.
 */
export function readsFromRight(text: string, isInArabicList = false): boolean | undefined {
  const begins = beginsFromRight(text)
  return begins === false && hasRightToLeft(text) ? isInArabicList || isMostlyFromRight(text) : begins
}

/** Signs of a text that tell its direction: a few pages. */
const TELLING = 10_000

/** A single word is the translation of what stands before it. */
function isMostlyFromRight(text: string): boolean {
  const words = text.slice(0, TELLING).match(/\p{L}[\p{L}\p{M}]*/gu) ?? []
  const fromRight = words.filter(hasRightToLeft)
  return fromRight.length > 1 && 2 * fromRight.join('').length > words.join('').length
}
