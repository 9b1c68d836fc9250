import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { type Direction, generatePuzzle, type Puzzle, type WordData } from './generatePuzzle.ts'
import { findSmallest, joinPuzzles } from './joinPuzzles.ts'

const TRIES = 100

/**
 * The best of many tries: of those with the fewest groups of words, the one that is smallest in a window of that shape, its
 * width in heights. Short words often can't all hang together. A word's id is its index.
 */
export function generateCrossword(words: string[][], random: Random, shape: number): Puzzle {
  const wordDataList = linkWords(words)
  const tries = Array.from({ length: TRIES }, (_, index) => {
    const order = shuffleArray(wordDataList, random)
    const shuffled = order.map((word) => ({ ...word, linkedWords: shuffleArray(word.linkedWords, random) }))
    return layOutAll(shuffled, index % 2 ? 'down' : 'across')
  })
  const fewest = Math.min(...tries.map((groups) => groups.length))
  const boards = tries.filter((groups) => groups.length === fewest).map((groups) => joinPuzzles(groups, shape))
  return findSmallest(boards, shape)
}

/** What finds no place among the others begins a group of its own. */
function layOutAll(words: WordData[], direction: Direction): Puzzle[] {
  const group = generatePuzzle(words, direction)
  const others = words.filter((word) => !group.words.some(({ wordId }) => wordId === word.wordId))
  return [group, ...(others.length > 0 ? layOutAll(others, direction) : [])]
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
