import { type Cell, keyOf, type Puzzle } from './generatePuzzle.ts'

/**
 * Puts groups of words on one board, with free cells all around each. `shape` is the width of the window for it, in window
 * heights: the board is kept as small there as it can be.
 */
export function joinPuzzles(groups: Puzzle[], shape: number): Puzzle {
  const [largest, ...others] = groups.toSorted((one, other) => other.words.length - one.words.length)
  const first = others.length > 0 ? trim(largest!) : largest!
  return others.reduce((board, group) => addGroup(board, trim(group), shape), first)
}

export function findSmallest(boards: Puzzle[], shape: number): Puzzle {
  return boards.reduce((best, one) => (measureBoard(one, shape) < measureBoard(best, shape) ? one : best))
}

/** The smaller it is, the larger are the cells in a window of that shape. */
function measureBoard({ rowCount, columnCount }: Omit<Puzzle, 'words'>, shape: number): number {
  return Math.max(rowCount * shape, columnCount) * 1000 + rowCount * columnCount
}

function addGroup(board: Puzzle, group: Puzzle, shape: number): Puzzle {
  const taken = new Set(cellsOf(board).flatMap(listAround).map(keyOf))
  const cells = cellsOf(group)
  let best: { place: Cell; size: Omit<Puzzle, 'words'>; measure: number } | undefined
  for (let row = 0; row <= board.rowCount + 1; row++) {
    for (let column = 0; column <= board.columnCount + 1; column++) {
      const size = {
        rowCount: Math.max(board.rowCount, row + group.rowCount),
        columnCount: Math.max(board.columnCount, column + group.columnCount),
      }
      const measure = measureBoard(size, shape)
      if (best && measure >= best.measure) continue
      const isFree = cells.every((cell) => !taken.has(keyOf({ row: cell.row + row, column: cell.column + column })))
      if (isFree) best = { place: { row, column }, size, measure }
    }
  }
  const { place, size } = best!
  return { ...size, words: [...board.words, ...moveBy(group, place.row, place.column).words] }
}

/** The cell itself among them. */
function listAround({ row, column }: Cell): Cell[] {
  return [-1, 0, 1].flatMap((down) => [-1, 0, 1].map((right) => ({ row: row + down, column: column + right })))
}

/** Without the empty rows and columns at its edges. */
function trim(puzzle: Puzzle): Puzzle {
  const [rows, columns] = [cellsOf(puzzle).map(({ row }) => row), cellsOf(puzzle).map(({ column }) => column)]
  const [top, left] = [Math.min(...rows), Math.min(...columns)]
  const { words } = moveBy(puzzle, -top, -left)
  return { words, rowCount: Math.max(...rows) - top + 1, columnCount: Math.max(...columns) - left + 1 }
}

function moveBy(puzzle: Puzzle, down: number, right: number): Puzzle {
  const move = <Moved extends Cell>(cell: Moved) => ({ ...cell, row: cell.row + down, column: cell.column + right })
  return { ...puzzle, words: puzzle.words.map((word) => ({ ...word, letters: word.letters.map(move) })) }
}

const cellsOf = ({ words }: Puzzle) => words.flatMap(({ letters }) => letters)
