import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Point } from '../../kit/DisplayObject.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import type { WordSearch } from './generateWordSearch.ts'
import { type HighlightType, WordSearchTile } from './WordSearchTile.ts'

export interface WordSearchConfig extends ContainerConfig {
  wordSearch: WordSearch
  /** With the word's index. */
  onFound(word: number): void
}

/** The letters of one word that a pointer has touched, from the first to the last position in that word. */
interface Selection {
  word: number
  first: number
  last: number
  pointer: Point
}

const PADDING = 8
const KEY_STEPS: Record<string, [right: number, down: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** The grid, and the tracing of a word in it. Every tile is the same kind of button, and the grid is one tab stop. */
export class WordSearchContainer extends ContainerObject<WordSearchConfig> {
  declare private tiles: WordSearchTile[]
  declare private found: Set<number>
  /** By the cells at which they began. Each hand has its own. */
  declare private selections: Map<number, Selection>
  /** The cell on which Enter has been pressed. */
  declare private mark?: number

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, wordSearch } = this.config
    const { size, letters } = wordSearch
    const side = Math.floor((Math.min(width, height) - 2 * PADDING) / size)
    const panel = size * side + 2 * PADDING
    this.found = new Set()
    this.selections = new Map()
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND_WHITE', width: panel, height: panel }))
    this.tiles = letters.map((letter, cell) => {
      const [row, column] = [Math.floor(cell / size), cell % size]
      const tile = new WordSearchTile({ activityGame, width: side, height: side, letter })
      tile.getRootSprite().makeButton(
        {
          onPress: (pointer) => this._onDragStart(cell, pointer),
          onDrag: (pointer) => this._onDragUpdate(cell, pointer),
          onRelease: (pointer) => this._onDragStop(cell, pointer),
          onCancel: () => this.endSelection(cell),
          onActivate: () => this.markCell(cell),
          onKey: ({ key }) => this.handleKey(key, row, column),
        },
        stringFormat(lang.activity.player.games.wordSearch.cell, letter, row + 1, column + 1),
      )
      return this.place(tile, (column - (size - 1) / 2) * side, (row - (size - 1) / 2) * side)
    })
    this.setTabStop(0)
  }

  /** A filler takes no notice, and neither does a word that is found or being traced. */
  private _onDragStart(cell: number, pointer: Point): void {
    const word = this.findOpenWordAt(cell)
    if (word < 0 || [...this.selections.values()].some((other) => other.word === word)) return
    const position = this.cellsOf(word).indexOf(cell)
    this.selections.set(cell, { word, first: position, last: position, pointer })
    this.drawBand([cell])
  }

  /** A quick finger is reported only here and there: it has passed the points between, too. */
  private _onDragUpdate(start: number, to: Point): void {
    const selection = this.selections.get(start)
    if (!selection) return
    const from = selection.pointer
    const steps = Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / (this.tiles[0]!.getWidth() / 2))
    selection.pointer = to
    for (let step = 1; step <= steps && this.selections.has(start); step++) {
      const share = step / steps
      this.touch(start, selection, { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share })
    }
  }

  private _onDragStop(start: number, pointer: Point): void {
    this._onDragUpdate(start, pointer)
    if (this.selections.has(start)) this.judge(this.endSelection(start))
  }

  private touch(start: number, selection: Selection, point: Point): void {
    const cells = this.cellsOf(selection.word)
    const position = cells.findIndex((cell) => this.tiles[cell]!.getRootSprite().covers(point))
    if (position < 0) {
      this.endSelection(start)
      this.game.getScoreController().onIncorrectAnswer()
      return
    }
    selection.first = Math.min(selection.first, position)
    selection.last = Math.max(selection.last, position)
    const touched = cells.slice(selection.first, selection.last + 1)
    this.drawBand(touched)
    if (touched.length === cells.length) this.judge(this.endSelection(start))
  }

  /** Answers with the cells that were touched. */
  private endSelection(start: number): number[] {
    const selection = this.selections.get(start)
    const touched = selection ? this.cellsOf(selection.word).slice(selection.first, selection.last + 1) : []
    this.selections.delete(start)
    for (const cell of touched) this.tiles[cell]!.setHighlight()
    return touched
  }

  /** By what the cells spell, from either end: a word that is traced inside a longer one is found, too. */
  private judge(cells: number[]): void {
    const { wordSearch, onFound } = this.config
    const spell = (run: number[]) => run.map((cell) => wordSearch.letters[cell]).join(' ')
    const spelt = [cells, [...cells].reverse()].map(spell)
    const isOpen = (word: number) => !this.found.has(word)
    const word = wordSearch.places.findIndex((place, index) => isOpen(index) && spelt.includes(spell(place)))
    if (word < 0) {
      this.game.getScoreController().onIncorrectAnswer()
      return
    }
    this.found.add(word)
    this.drawBand(this.cellsOf(word))
    onFound(word)
    this.game.getScoreController().onCorrectAnswer()
  }

  private drawBand(cells: number[]): void {
    const [start, end] = [Math.min(...cells), Math.max(...cells)]
    const typeOf = (cell: number): HighlightType =>
      start === end ? 'SINGLE' : cell === start ? 'CAP_ONE' : cell === end ? 'CAP_TWO' : 'CENTER'
    for (const cell of cells) this.tiles[cell]!.setHighlight(typeOf(cell), end - start >= cells.length)
  }

  private handleKey(key: string, row: number, column: number): boolean {
    const { size } = this.config.wordSearch
    const step = KEY_STEPS[key]
    if (step) {
      const inside = (place: number) => Math.max(0, Math.min(size - 1, place))
      const cell = inside(row + step[1]) * size + inside(column + step[0])
      this.setTabStop(cell)
      this.tiles[cell]!.getRootSprite().focus()
      return true
    }
    const takesMarkBack = key === 'Escape' && this.mark !== undefined
    if (takesMarkBack) this.setMark(undefined)
    return takesMarkBack
  }

  /** The first Enter marks one end of a word, the second the other. Twice the same cell takes the mark back. */
  private markCell(cell: number): void {
    const { mark } = this
    this.setMark(mark === undefined ? cell : undefined)
    if (mark === undefined || mark === cell) return
    const place = this.config.wordSearch.places.find((cells) => cells.includes(mark) && cells.includes(cell)) ?? []
    const ends = [place.indexOf(mark), place.indexOf(cell)]
    const isFoundAgain = place.length > 0 && this.findOpenWordAt(cell) < 0
    if (!isFoundAgain) this.judge(place.slice(Math.min(...ends), Math.max(...ends) + 1))
  }

  private setMark(cell: number | undefined): void {
    if (this.mark !== undefined) this.tiles[this.mark]!.getRootSprite().setAttribute('aria-pressed')
    if (cell !== undefined) this.tiles[cell]!.getRootSprite().setAttribute('aria-pressed', 'true')
    this.mark = cell
    this.stage.input.onInterrupt = cell === undefined ? undefined : () => this.setMark(undefined)
  }

  private setTabStop(cell: number): void {
    for (const [index, tile] of this.tiles.entries()) tile.getRootSprite().element.tabIndex = index === cell ? 0 : -1
  }

  private findOpenWordAt(cell: number): number {
    return this.config.wordSearch.places.findIndex((cells, word) => cells.includes(cell) && !this.found.has(word))
  }

  private cellsOf(word: number): number[] {
    return this.config.wordSearch.places[word]!
  }
}
