import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { gridLettersOf } from '../../document/letters.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { type Area, splitArea } from '../../engine/buildLayout.ts'
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import type { TextObject } from '../../objects/TextObject.ts'
import { TextObjectContainer } from '../../objects/TextObjectContainer.ts'
import { generateWordSearch } from './generateWordSearch.ts'
import { WordSearchContainer } from './WordSearchContainer.ts'

const { PADDING, CONTENT_SPACING } = GAME_COMPONENTS.SCROLL_BAR_TRACK
const LIST_ROW_HEIGHT = { LEAST: 18, MOST: 40 }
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
    const { areas, contentSpacing } = this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>()
    const { contentArea } = areas
    const isTall = contentArea.height > 1.4 * contentArea.width
    const [gridArea, listArea] = isTall
      ? splitArea(contentArea, contentArea.width, contentSpacing.width)
      : [contentArea.gameContentArea, contentArea.itemBankArea]
    const spelling = this.getSpelling(0)
    const words = this.gameData.map(({ config }) => gridLettersOf(config.text, spelling))
    const wordSearch = generateWordSearch(words, this.random)
    const onFound = (word: number) => this.strikeOut(this.gameData[word]!)
    new WordSearchContainer({ activityGame: this, ...gridArea, wordSearch, onFound }).setXY(gridArea.x, gridArea.y)
    this.createList(listArea)
  }

  override setMaxScore(): void {
    this.getScoreController().setMaxScore(this.gameData.length)
  }

  private createList(area: Area): void {
    const stage = this.getEngineGame()
    const list = new ScrollContainer({ activityGame: this, spriteId: 'CONTENT_BACKGROUND_WHITE', ...area })
    const fitting = Math.floor((area.height - 2 * PADDING + CONTENT_SPACING) / this.gameData.length) - CONTENT_SPACING
    const height = Math.max(stage.grow(LIST_ROW_HEIGHT.LEAST), Math.min(fitting, stage.grow(LIST_ROW_HEIGHT.MOST)))
    list.setXY(area.x, area.y)
    for (const textObject of this.gameData) {
      list.addGameObject(
        new TextObjectContainer({ activityGame: this, width: list.getRoomBesideBar(), height, textObject }),
      )
    }
  }

  private strikeOut(word: TextObject): void {
    word.setFontColor(FOUND_FONT_COLOR)
    word.strikeThrough(true)
    word.getRootSprite().describe('img', stringFormat(lang.activity.player.games.wordSearch.found, word.config.text))
    word.getRootSprite().reveal()
  }
}
