export interface MissingWord {
  /** Its index among the sentence's words. */
  position: number
  text: string
}

/** Doubled blanks give empty words, which count. */
export const wordsOf = (sentence: string): string[] => sentence.split(' ')

/** A word without the punctuation around it, which would tell where its tile belongs. */
export const bareWord = (word: string): string => word.replace(/^\p{P}+|\p{P}+$/gu, '') || word

/** The stored gaps that are words of the sentence, one for each position and in its order. */
export function listGaps(sentence: string, selectedWords: unknown): MissingWord[] {
  const stored: Partial<MissingWord>[] = Array.isArray(selectedWords) ? selectedWords.map(Object) : []
  return wordsOf(sentence).flatMap((word, position) => {
    const gap = stored.find((one) => one.position === position)
    if (!gap || !word.trim()) return []
    return [
      {
        position,
        text: typeof gap.text === 'string' && gap.text && word.includes(gap.text) ? gap.text : bareWord(word),
      },
    ]
  })
}

/** The gaps at those positions. */
export function gapsAt(sentence: string, positions: number[]): MissingWord[] {
  return listGaps(
    sentence,
    positions.map((position) => ({ position })),
  )
}

/** Where the gaps are once the sentence has been edited. A gap whose word is gone goes with it. */
export function followGaps(before: string, after: string, gaps: MissingWord[]): MissingWord[] {
  const shorter = Math.min(before.length, after.length)
  let [head, tail] = [0, 0]
  while (head < shorter && before[head] === after[head]) head++
  while (head + tail < shorter && before.at(-1 - tail) === after.at(-1 - tail)) tail++
  const isWithinWord = !before.slice(head, before.length - tail).includes(' ')
  const positionAt = (offset: number) => wordsOf(after.slice(0, offset)).length - 1
  const [oldWords, newWords] = [wordsOf(before), wordsOf(after)]

  const positions: number[] = []
  for (const { position, text } of gaps) {
    const end = oldWords.slice(0, position + 1).join(' ').length
    const start = end - oldWords[position]!.length
    const last = start + oldWords[position]!.indexOf(text) + text.length - 1
    // By its last letter: a word that is typed in front of it is joined to it until the blank comes.
    if (last < head) positions.push(positionAt(last))
    else if (last >= before.length - tail) positions.push(positionAt(last + after.length - before.length))
    else if (start < head && isWithinWord) positions.push(positionAt(start))
    else {
      const isEdited = (index: number) => index >= positionAt(head) && index <= positionAt(after.length - tail)
      positions.push(
        newWords.findIndex((word, index) => isEdited(index) && bareWord(word) === text && !positions.includes(index)),
      )
    }
  }
  return gapsAt(after, positions)
}
