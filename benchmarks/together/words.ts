/** Into one of the text's paragraphs, or below them. */
export function addWord(text: string, word: string, chance: number): string {
  const ends = [...text.matchAll(/<\/p>/g)].map(({ index }) => index)
  const place = ends[Math.floor(chance * (ends.length + 1))]
  return place === undefined ? `${text}<p>${word}</p>` : `${text.slice(0, place)} ${word}${text.slice(place)}`
}

/** What is wrong with the words that don't stand there once. */
export function countWords(text: string, words: readonly string[]): string[] {
  return words.flatMap((word) => {
    const times = text.split(new RegExp(`\\b${word}\\b`)).length - 1
    return times === 1 ? [] : `${word} stands ${times} times in ${text}`
  })
}
