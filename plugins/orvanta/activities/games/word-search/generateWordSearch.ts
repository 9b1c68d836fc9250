import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'

export interface WordSearch {
  /** The length of the square's side. */
  size: number
  /** Row by row. A cell that no letter could fill stays empty. */
  letters: string[]
  /** For each word the indexes of its cells, from its first letter on. */
  places: number[][]
}

const LEAST_SIZE = 7
/** The cells for each letter of the words that the first grid has at least. */
const ROOM = 1.3
const TRIES_OF_A_SIZE = 12

/** Hides words across and down, sharing no cell, among letters of their own that spell none of them again. */
export function generateWordSearch(words: string[][], random: Random): WordSearch {
  const pool = words.flat()
  const longest = Math.max(...words.map(({ length }) => length))
  const firstTurn = Math.floor(random() * 2)
  for (let tries = 0; ; tries++) {
    const size =
      Math.max(LEAST_SIZE, longest, Math.ceil(Math.sqrt(pool.length * ROOM))) + Math.floor(tries / TRIES_OF_A_SIZE)
    const grid = new Grid(size, words)
    const longestFirst = [...words.keys()].sort((one, other) => words[other]!.length - words[one]!.length)
    // Left to chance, the first long word would leave room only for others that run its way.
    const takesTurns = tries % TRIES_OF_A_SIZE < TRIES_OF_A_SIZE / 2
    const wayOf = (turn: number) => (takesTurns ? (turn + firstTurn) % 2 === 0 : undefined)
    if (!longestFirst.every((index, turn) => grid.hide(index, random, wayOf(turn)))) continue
    grid.fill(pool, random)
    return { size, letters: grid.letters, places: grid.places }
  }
}

class Grid {
  readonly letters: string[]
  readonly places: number[][] = []
  private readonly size: number
  private readonly words: string[][]
  /** A word may be traced from either end, so none may stand backwards by chance either. */
  private readonly spellings: string[][]

  constructor(size: number, words: string[][]) {
    this.size = size
    this.words = words
    this.spellings = words.flatMap((word) => [word, word.toReversed()])
    this.letters = Array.from({ length: size * size }, () => '')
  }

  /** Whether it has found a place. It looks the preferred way first. */
  hide(index: number, random: Random, prefersDown?: boolean): boolean {
    const word = this.words[index]!
    const free = [...this.letters.keys()]
      .flatMap((start) => [this.run(start, word.length, false), this.run(start, word.length, true)])
      .filter((cells) => cells.length > 0 && cells.every((cell) => !this.letters[cell]))
    const isDown = (run: number[]) => run[1] !== run[0]! + 1
    const rank = (run: number[]) => (isDown(run) === prefersDown ? 0 : 1)
    const runs = shuffleArray(free, random).sort((one, other) => rank(one) - rank(other))
    return runs.some((run) => {
      const cells = !isDown(run) && readsFromRight(word.join('')) ? run.toReversed() : run
      this.places[index] = cells
      return this.write(cells, word)
    })
  }

  fill(pool: string[], random: Random): void {
    for (const cell of this.letters.keys()) {
      if (!this.letters[cell]) [...new Set(shuffleArray(pool, random))].some((letter) => this.write([cell], [letter]))
    }
  }

  /** Takes the letters back if they spell a word where none is meant. */
  private write(cells: number[], letters: string[]): boolean {
    for (const [position, cell] of cells.entries()) this.letters[cell] = letters[position]!
    if (!cells.some((cell) => this.spellsByChance(cell))) return true
    for (const cell of cells) this.letters[cell] = ''
    return false
  }

  /** A word that is part of a longer one can't be helped. */
  private spellsByChance(cell: number): boolean {
    return this.spellings.some((spelling) =>
      spelling.some(
        (letter, position) =>
          letter === this.letters[cell] &&
          [false, true].some((isDown) => {
            const cells = this.run(cell - position * (isDown ? this.size : 1), spelling.length, isDown)
            const isSpelled = cells.includes(cell) && cells.every((one, index) => this.letters[one] === spelling[index])
            return isSpelled && !this.places.some((place) => cells.every((one) => place.includes(one)))
          }),
      ),
    )
  }

  /** No cells for a run that would leave the grid. */
  private run(start: number, length: number, isDown: boolean): number[] {
    const along = isDown ? Math.floor(start / this.size) : start % this.size
    if (start < 0 || along + length > this.size) return []
    return Array.from({ length }, (_, step) => start + step * (isDown ? this.size : 1))
  }
}
