/*
 * Turns the dataset's rows into pairs of cards, sets up their grid and gives the score its
 * maximum. The pairs are kept in gameData, which create and setMaxScore both read, so
 * initializeGameData has to run before them.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import type { GameItem } from '../../engine/GameContent.ts'
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { PelmanismContainer, type PelmanismData } from './PelmanismContainer.ts'

const { ROWS, MODE } = ACTIVITY_CONSTANTS.GAMES.PELMANISM

/** Cards lie face down, and are turned two at a time until all pairs are found. */
export class PelmanismGame extends ActivityGame<PelmanismData> {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.pelmanism)
  }

  protected override initializeGameData(): void {
    const isRelated = this.getBlobData().pelmanismMode === MODE.DIFFERENT
    // Rows beyond ROWS.MAX are left out here. For related pairs each row must have a second item;
    // otherwise the second card is a copy of the first.
    const pelmanismTilesLinkData = this.getRows()
      .slice(0, ROWS.MAX)
      .map(([item, match]) => ({ tileDataA: item!, tileDataB: isRelated ? match! : cloneItem(item!) }))
    this.setGameData({ pelmanismTilesLinkData })
  }

  override create(): void {
    super.create()
    const area = this.getLayoutController().getLayout<'GAME_CENTER_ITEMS_CENTER'>().areas.contentArea.gameContentArea
    // Uses grid, which is declared further down, so it must not be called before the container's
    // constructor has returned.
    const onEnterStartGameCallback = () => {
      // The x is that of the grid's own place, so the move is purely vertical.
      const above = { targetX: area.x, targetY: -GAME_COMPONENTS.TWEEN_CONTROLLER.DEFAULT_OFFSCREEN_OFFSET }
      this.getTweenController()
        .tweenBasicMove({ rootSprite: grid.getRootSprite(), ...above, tweenMethod: 'FROM' })
        .start()
    }
    const grid = new PelmanismContainer({
      activityGame: this,
      ...area,
      pelmanismData: this.gameData,
      onEnterStartGameCallback,
    })
    grid.setXY(area.x, area.y)
    this.registerGameObject(grid)
  }

  override setMaxScore(): void {
    // One for each pair and not for each card, as the container reports a match once for its two
    // cards.
    this.getScoreController().setMaxScore(this.gameData.pelmanismTilesLinkData.length)
  }
}

/**
 * Each card places and resizes its own text and image, so the two can't share these objects. Other
 * fields are taken over as they are.
 */
function cloneItem(item: GameItem): GameItem {
  return { ...item, text: item.text?.clone(), image: item.image?.clone() }
}
