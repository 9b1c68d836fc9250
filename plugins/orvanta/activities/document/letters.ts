const segmenter = new Intl.Segmenter()

const RIGHT_TO_LEFT = /[\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}\p{sc=Thaana}\p{sc=Nko}\p{sc=Adlam}]/u

/** As a reader counts them: a letter with its marks is one. */
export const lettersOf = (text: string): string[] => Array.from(segmenter.segment(text), ({ segment }) => segment)

/** The same for texts that differ only in case. Accents count. */
export function foldCase(text: string): string {
  // By way of the capitals "ς" meets "σ" and "ß" meets "ss"; the Turkish "İ" leaves a dot too many.
  return text.toLowerCase().toUpperCase().normalize('NFD').replaceAll('I\u0307', 'I').normalize()
}

/** A word's letters as tiles show them: in capitals, so that none tells where the word begins. */
export function capitalsOf(word: string): string[] {
  return lettersOf(word.trim().normalize()).map((letter) => {
    const capital = letter.toUpperCase().normalize()
    return lettersOf(capital).length === 1 ? capital : letter
  })
}

/** The same for a grid, which leaves out blanks and hyphens. */
export const gridLettersOf = (word: string): string[] => capitalsOf(word.replace(/[\s\p{Pd}]/gu, ''))

/** By its first letter; nothing for a text without letters. */
export function isRightToLeft(text: string): boolean | undefined {
  const first = /\p{L}/u.exec(text)?.[0]
  return first === undefined ? undefined : RIGHT_TO_LEFT.test(first)
}
