import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { DisplayObject } from '../../kit/DisplayObject.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { PanContainer, type PanContainerConfig } from '../../objects/scrolling/PanContainer.ts'
import { CrosswordTile } from './CrosswordTile.ts'
import { keyOf, type PlacedWord, type Puzzle } from './generatePuzzle.ts'

export interface CrosswordBoardConfig extends PanContainerConfig, Size {
  crosswordPuzzleInfo: Puzzle
  /** By the words' ids. */
  numbers: Map<number, number>
  /** With the ids of the one or two words that pass through the cell. */
  onCellPress(wordIds: number[]): void
}

const GAP = 4
/** Fifteen words are still seen whole at the least. */
const TILE_SIZE = { LEAST: 27, MOST: 64 }

/** The grid in its window. Its cells are as large as fit there, and where that is too small the grid is panned. */
export class CrosswordBoard extends PanContainer<CrosswordBoardConfig> {
  declare private crosswordTiles: Map<number, CrosswordTile>

  protected override _create(): void {
    super._create()
    const { activityGame, spriteId, width, height, innerPadding, crosswordPuzzleInfo } = this.config
    const { rowCount, columnCount } = crosswordPuzzleInfo
    const { stage } = this
    const room = { width: width - 2 * innerPadding, height: height - 2 * innerPadding }
    const fitting = Math.floor(Math.min(room.width / columnCount, room.height / rowCount)) - GAP
    const size = Math.max(stage.grow(TILE_SIZE.LEAST), Math.min(fitting, stage.grow(TILE_SIZE.MOST)))
    const board = { width: columnCount * (size + GAP), height: rowCount * (size + GAP) }

    const window = this.place(new SpriteObject({ activityGame, spriteId, width, height }))
    const panSprite = new DisplayObject(stage)
    // Scattered letters tell a screen reader nothing: the list of clues has the words.
    panSprite.setAttribute('aria-hidden', 'true')
    this._createCrosswordBoardArea(panSprite, size)
    this.initializePan({ controlSprite: window.getRootSprite(), panSprite })
    if (board.width <= width + 1 && board.height <= height + 1) this.disablePan()
    const reach = (side: keyof Size) => Math.max(board[side] / 4, (board[side] - room[side]) / 2)
    const [x, y] = [reach('width'), reach('height')]
    this.setPanLimits({ maxLeftX: -x, maxRightX: x, maxTopY: y, maxBottomY: -y })
  }

  /** Marks a word's cells, and no others, and pans to them: to its start, if it is longer than the window. */
  selectWord(word: PlacedWord): void {
    const selected = this.getTilesOf(word)
    for (const tile of this.crosswordTiles.values()) tile.highlightTile(selected.includes(tile))
    for (const tile of [selected.at(-1), selected[0]]) tile?.getRootSprite().reveal()
  }

  showWord(word: PlacedWord): void {
    for (const tile of this.getTilesOf(word)) tile.showLetter()
  }

  private getTilesOf({ letters }: PlacedWord): CrosswordTile[] {
    return letters.map((cell) => this.crosswordTiles.get(keyOf(cell))!)
  }

  private _createCrosswordBoardArea(carrier: DisplayObject, size: number): void {
    const { activityGame, crosswordPuzzleInfo, numbers, onCellPress } = this.config
    const { words, rowCount, columnCount } = crosswordPuzzleInfo
    const runsLeft = readsFromRight(words[0]?.word.join('') ?? '') ?? false
    const entries = words.flatMap(({ wordId, word, letters }) =>
      letters.map((cell, position) => ({ ...cell, wordId, position, letter: word[position]! })),
    )
    this.crosswordTiles = new Map()
    for (const { row, column, letter } of entries) {
      const key = keyOf({ row, column })
      if (this.crosswordTiles.has(key)) continue
      const wordData = entries.filter((entry) => entry.row === row && entry.column === column)
      const beginning = wordData.find(({ position }) => position === 0)
      const tile = new CrosswordTile({
        activityGame,
        width: size,
        height: size,
        letter,
        number: beginning && numbers.get(beginning.wordId),
        isRightToLeft: runsLeft,
        onPress: () => onCellPress(wordData.map(({ wordId }) => wordId)),
      })
      const x = (column - (columnCount - 1) / 2) * (size + GAP)
      carrier.addChild(tile.getRootSprite()).setXY(runsLeft ? -x : x, (row - (rowCount - 1) / 2) * (size + GAP))
      this.crosswordTiles.set(key, tile)
    }
  }
}
