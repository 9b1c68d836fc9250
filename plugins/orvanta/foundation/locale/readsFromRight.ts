const RIGHT_TO_LEFT = /[\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}\p{sc=Thaana}\p{sc=Nko}\p{sc=Adlam}]/u

/** By its first letter; nothing for a text without letters. */
export function readsFromRight(text: string): boolean | undefined {
  const first = /\p{L}/u.exec(text)?.[0]
  return first === undefined ? undefined : RIGHT_TO_LEFT.test(first)
}
