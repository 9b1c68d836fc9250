export type Direction = 'across' | 'down'

export interface Cell {
  row: number
  column: number
}

/** A letter at which a word could cross another. */
export interface Link {
  wordId: number
  ourLetterPosition: number
  linkLetterPosition: number
}

export interface WordData {
  wordId: number
  word: string[]
  /** In the order in which they are tried. */
  linkedWords: Link[]
}

export interface PlacedWord {
  wordId: number
  word: string[]
  direction: Direction
  /** `isUsed` once another word crosses there. */
  letters: (Cell & { isUsed: boolean })[]
}

export interface Puzzle {
  /** The words on the board, from the starting word on. */
  words: PlacedWord[]
  rowCount: number
  columnCount: number
}

const STEPS: Record<Direction, Cell> = { across: { row: 0, column: 1 }, down: { row: 1, column: 0 } }

/**
 * One try, in a single pass: the first word lies in the middle of a square, those that cross it are hung on it, and each
 * further word is attached to one that is there by then, or else left out.
 */
export function generatePuzzle([first, ...others]: WordData[], direction: Direction): Puzzle {
  if (!first) return { words: [], rowCount: 0, columnCount: 0 }
  const board = new Board()
  const middle = Math.floor(first.word.length / 2)
  board.place(first, direction === 'down' ? { row: 0, column: middle } : { row: middle, column: 0 }, direction)
  for (const { wordId, ourLetterPosition, linkLetterPosition } of first.linkedWords) {
    const linked = others.find((other) => other.wordId === wordId)
    if (linked) board.cross(linked, linkLetterPosition, first.wordId, ourLetterPosition)
  }
  for (const word of others) {
    for (const link of word.linkedWords) board.cross(word, link.ourLetterPosition, link.wordId, link.linkLetterPosition)
  }
  return board.toPuzzle(first.word.length)
}

/** A grid without edges: it gets them when all words are placed. */
class Board {
  private readonly words = new Map<number, PlacedWord>()
  private readonly taken = new Set<number>()

  place({ wordId, word }: WordData, start: Cell, direction: Direction): PlacedWord {
    const letters = word.map((_, index) => ({ ...stepFrom(start, direction, index), isUsed: false }))
    const placed = { wordId, word, direction, letters }
    for (const cell of letters) this.taken.add(keyOf(cell))
    this.words.set(wordId, placed)
    return placed
  }

  /** Lays a word that isn't on the board yet through a free letter of one that is, if it has room there. */
  cross(word: WordData, position: number, otherId: number, otherPosition: number): void {
    const other = this.words.get(otherId)
    const crossing = other?.letters[otherPosition]
    if (this.words.has(word.wordId) || !other || !crossing || crossing.isUsed) return
    const direction = other.direction === 'down' ? 'across' : 'down'
    const start = stepFrom(crossing, direction, -position)
    // Only neighbours are looked at, and none at the crossing.
    const isBlocked = word.word.some((_, index) => {
      if (index === position) return false
      const cell = stepFrom(start, direction, index)
      const neighbours = [stepFrom(cell, other.direction, 1), stepFrom(cell, other.direction, -1)]
      if (index === 0) neighbours.push(stepFrom(cell, direction, -1))
      if (index === word.word.length - 1) neighbours.push(stepFrom(cell, direction, 1))
      return neighbours.some((neighbour) => this.taken.has(keyOf(neighbour)))
    })
    if (isBlocked) return
    crossing.isUsed = true
    this.place(word, start, direction).letters[position]!.isUsed = true
  }

  /** The first square, grown on each side as far as a word sticks out of it. */
  toPuzzle(side: number): Puzzle {
    const words = [...this.words.values()]
    const cells = words.flatMap(({ letters }) => letters)
    const extent = (axis: keyof Cell) => {
      const start = Math.min(0, ...cells.map((cell) => cell[axis]))
      const end = Math.max(side - 1, ...cells.map((cell) => cell[axis]))
      for (const cell of cells) cell[axis] -= start
      return end - start + 1
    }
    return { words, rowCount: extent('row'), columnCount: extent('column') }
  }
}

/** No grid is a thousand cells wide. */
export const keyOf = ({ row, column }: Cell): number => row * 1000 + column

function stepFrom({ row, column }: Cell, direction: Direction, count: number): Cell {
  return { row: row + STEPS[direction].row * count, column: column + STEPS[direction].column * count }
}
