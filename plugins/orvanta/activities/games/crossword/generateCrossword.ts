import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { generatePuzzle, type Puzzle, type WordData } from './generatePuzzle.ts'

const TRIES = 100

/** The best of many tries: the one with the most words, and of those the smallest. A word's id is its index. */
export function generateCrossword(words: string[][], random: Random): Puzzle {
  const wordDataList = linkWords(words)
  const areaOf = ({ rowCount, columnCount }: Puzzle) => rowCount * columnCount
  const tries = Array.from({ length: TRIES }, (_, index) => {
    const order = shuffleArray(wordDataList, random)
    const shuffled = order.map((word) => ({ ...word, linkedWords: shuffleArray(word.linkedWords, random) }))
    return generatePuzzle(shuffled, index % 2 ? 'down' : 'across')
  })
  return tries.sort((one, other) => other.words.length - one.words.length || areaOf(one) - areaOf(other))[0]!
}

/** Every letter that two words share is a link. */
function linkWords(words: string[][]): WordData[] {
  return words.map((word, ownId) => ({
    wordId: ownId,
    word,
    linkedWords: words.flatMap((other, wordId) =>
      word.flatMap((letter, ourLetterPosition) =>
        other.flatMap((theirs, linkLetterPosition) =>
          wordId !== ownId && theirs === letter ? [{ wordId, ourLetterPosition, linkLetterPosition }] : [],
        ),
      ),
    ),
  }))
}

/** The number of each word, by its id: first cells count up in reading order, and two words may share one. */
export function numberWords({ words, columnCount }: Puzzle): Map<number, number> {
  const startOf = ({ letters: [first] }: Puzzle['words'][number]) => first!.row * columnCount + first!.column
  const starts = [...new Set(words.map(startOf))].sort((one, other) => one - other)
  return new Map(words.map((word) => [word.wordId, starts.indexOf(startOf(word)) + 1]))
}
