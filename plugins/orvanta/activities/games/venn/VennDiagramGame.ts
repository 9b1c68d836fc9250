import { lang } from '#foundation/locale/lang.ts'
import { convertToBuilder } from '../../document/builderForm.ts'
import { nameOfItem } from '../../engine/GameContent.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { SortingGame } from '../SortingGame.ts'
import { VennDiagramContainer, type VennGameData } from './VennDiagramContainer.ts'
import { readSections } from './vennSections.ts'

const MARGIN = 6
/** On an upright stage the ovals are no higher than this many times the diagram's width. */
const TALLEST = 1.7

/** Each tile goes into one of two circles, or where they overlap. */
export class VennDiagramGame extends SortingGame<VennGameData> {
  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.vennDiagram)
  }

  protected override initializeGameData(): void {
    const columns = this.getContentData()
    const sections = readSections(convertToBuilder(this.getPropsData().data).blob ?? {}).map(({ title, items }) => {
      const played = items
        .flatMap(({ row, column }) => columns[column]?.items.find(({ ordinal }) => ordinal === row) ?? [])
        .filter(nameOfItem)
      // Only a section with items has a title of its own.
      return [played.length > 0 ? title.trim() : '', played] as const
    })
    this.setGameData({ titles: sections.map(([title]) => title), titlesMap: new Map(sections) })
  }

  override create(): void {
    super.create()
    const { gameContentArea, itemBankArea } =
      this.getLayoutController().getLayout<'GAME_RIGHT_ITEMS_LEFT'>().areas.contentArea
    const panel = new SpriteObject({ activityGame: this, spriteId: 'CONTENT_BACKGROUND_WHITE', ...gameContentArea })
    panel.setXY(gameContentArea.x, gameContentArea.y)
    const width = gameContentArea.width - 2 * MARGIN
    const height = Math.min(gameContentArea.height - 2 * MARGIN, width * TALLEST)
    const diagram = panel.place(
      new VennDiagramContainer({ activityGame: this, width, height, gameData: this.gameData }),
    )
    this.createBank(itemBankArea, diagram.answers)
  }
}
