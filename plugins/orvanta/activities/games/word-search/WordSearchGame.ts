/*
 * Shows a grid of letters beside or above the list of words hidden in it. The words' text objects
 * are the game data, and their order ties everything together: the grid is generated from the
 * words in that order, and reports a found word by its index, which picks the text to strike out.
 * The layout is chosen before either part is built, as it decides both areas and the number of
 * list columns.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { gridLettersOf } from '../../document/letters.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { type Area, splitArea } from '../../engine/buildLayout.ts'
import { ContainerObject } from '../../objects/ContainerObject.ts'
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import type { TextObject } from '../../objects/TextObject.ts'
import { TextObjectContainer } from '../../objects/TextObjectContainer.ts'
import { generateWordSearch } from './generateWordSearch.ts'
import { WordSearchContainer } from './WordSearchContainer.ts'

const { PADDING, CONTENT_SPACING } = GAME_COMPONENTS.SCROLL_BAR_TRACK
const LIST_ROW_HEIGHT = { LEAST: 18, BELOW: 24, MOST: 40 }
/** Words in a row of a list that stands below the grid. */
const COLUMNS_BELOW = 2
const FOUND_FONT_COLOR = '#5F5B6B'

/** The listed words are traced in a grid of letters. */
export class WordSearchGame extends ActivityGame<TextObject[]> {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.wordSearch)
  }

  protected override initializeGameData(): void {
    this.setGameData(this.getRows().map(([word]) => word!.text!))
  }

  override create(): void {
    super.create()
    const { grid, list, columns } = this.getAreas()
    const spelling = this.getSpelling(0)
    // These must stay in the order of gameData, because onFound looks up the text by the same
    // index.
    const words = this.gameData.map(({ config }) => gridLettersOf(config.text, spelling))
    const wordSearch = generateWordSearch(words, this.random)
    const onFound = (word: number) => this.strikeOut(this.gameData[word]!)
    new WordSearchContainer({ activityGame: this, ...grid, wordSearch, onFound }).setXY(grid.x, grid.y)
    this.createList(list, columns)
  }

  override setMaxScore(): void {
    // One for each listed word.
    this.getScoreController().setMaxScore(this.gameData.length)
  }

  /** The words stand below the grid where that makes its letters larger, as on an upright phone. */
  private getAreas(): { grid: Area; list: Area; columns: number } {
    const { areas, contentSpacing } = this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>()
    const { contentArea } = areas
    const { gameContentArea, itemBankArea } = contentArea
    const rows = Math.ceil(this.gameData.length / COLUMNS_BELOW)
    const rowHeight = this.getEngineGame().grow(LIST_ROW_HEIGHT.BELOW) + CONTENT_SPACING
    // The height left for the grid once the whole list stands below it. The last row has no
    // spacing after it, so one is taken off. With 10 words, rows of 24, a spacing of 8, a padding
    // of 10 and a gap of 16, the list takes 5 * 32 - 8 + 20 = 172, and a height of 800 leaves 612.
    const heightAbove = contentArea.height - contentSpacing.width - (rows * rowHeight - CONTENT_SPACING + 2 * PADDING)
    const side = Math.min(contentArea.width, heightAbove)
    // A tie keeps the list beside the grid. If the list alone is too tall, the side is small or
    // negative and this holds as well.
    if (side <= Math.min(gameContentArea.width, gameContentArea.height))
      return { grid: gameContentArea, list: itemBankArea, columns: 1 }
    const [grid, list] = splitArea(contentArea, side, contentSpacing.width)
    return { grid, list, columns: COLUMNS_BELOW }
  }

  private createList(area: Area, columns: number): void {
    const stage = this.getEngineGame()
    const list = new ScrollContainer({ activityGame: this, spriteId: 'CONTENT_BACKGROUND_WHITE', ...area })
    const rowCount = Math.ceil(this.gameData.length / columns)
    // Rows share the list's length but stay between the least and the most height. When the share
    // falls below the least, the least wins, and the rows together outgrow the list, which then
    // scrolls.
    const fitting = Math.min(list.getLengthOfEach(rowCount), stage.grow(LIST_ROW_HEIGHT.MOST))
    const height = Math.max(stage.grow(LIST_ROW_HEIGHT.LEAST), fitting)
    list.setXY(area.x, area.y)
    const width = list.getRoomBesideBar() / columns
    for (let first = 0; first < this.gameData.length; first += columns) {
      const row = new ContainerObject({ activityGame: this, width: width * columns, height })
      for (const [column, textObject] of this.gameData.slice(first, first + columns).entries()) {
        const word = new TextObjectContainer({ activityGame: this, width: width - CONTENT_SPACING, height, textObject })
        // Two columns stand half a width to either side of the middle, a single one in the middle.
        // An odd last word keeps to the left column.
        row.place(word, (column - (columns - 1) / 2) * width)
      }
      list.addGameObject(row)
    }
  }

  private strikeOut(word: TextObject): void {
    word.setFontColor(FOUND_FONT_COLOR)
    word.strikeThrough(true)
    // The colour and the line can only be seen, so the sprite is also described in words as found.
    word.getRootSprite().describe('img', stringFormat(lang.activity.player.games.wordSearch.found, word.config.text))
    word.getRootSprite().reveal()
  }
}
