import { type Cell, keyOf, type Puzzle } from './generatePuzzle.ts'

/** Puts groups of words on one board, with free cells all around each, and keeps it as small and square as it can. */
export function joinPuzzles(groups: Puzzle[]): Puzzle {
  const [largest, ...others] = groups.toSorted((one, other) => other.words.length - one.words.length)
  return others.reduce((board, group) => addGroup(board, trim(group)), others.length > 0 ? trim(largest!) : largest!)
}

function addGroup(board: Puzzle, group: Puzzle): Puzzle {
  const taken = new Set(cellsOf(board).map(keyOf))
  const isFree = ({ row, column }: Cell) =>
    [-1, 0, 1].every((down) =>
      [-1, 0, 1].every((right) => !taken.has(keyOf({ row: row + down, column: column + right }))),
    )
  const boards: Puzzle[] = []
  for (let row = 0; row <= board.rowCount + 1; row++) {
    for (let column = 0; column <= board.columnCount + 1; column++) {
      const moved = moveBy(group, row, column)
      if (!cellsOf(moved).every(isFree)) continue
      boards.push({
        words: [...board.words, ...moved.words],
        rowCount: Math.max(board.rowCount, row + group.rowCount),
        columnCount: Math.max(board.columnCount, column + group.columnCount),
      })
    }
  }
  const sizeOf = ({ rowCount, columnCount }: Puzzle) => Math.max(rowCount, columnCount) * 1000 + rowCount * columnCount
  return boards.reduce((best, one) => (sizeOf(one) < sizeOf(best) ? one : best))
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
