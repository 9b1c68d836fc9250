/*
 * Draws the diagram's picture and places a section over each third that has a title and items.
 * Each section makes its own slots, and this container gathers them into `answers` for the game's
 * tile bank.
 */
import type { GameItem } from '../../engine/GameContent.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import type { Answer } from '../../objects/TileBank.ts'
import { VennDiagramSectionContainer } from './VennDiagramSectionContainer.ts'

export interface VennGameData {
  /** Left, right, overlap. */
  titles: string[]
  /**
   * Keyed by title, so filled sections need different ones: a later entry with the same title
   * would replace the earlier, and its items with it.
   */
  titlesMap: Map<string, GameItem[]>
}

export interface VennDiagramConfig extends ContainerConfig {
  gameData: VennGameData
}

/** Where the titles' sections stand, in thirds of the diagram, in the order in which the keyboard meets them. */
const PLACES = [
  { index: 0, third: -1 },
  { index: 2, third: 0 },
  { index: 1, third: 1 },
]

/** Two ovals, with a section for each part that has items. */
export class VennDiagramContainer extends ContainerObject<VennDiagramConfig> {
  declare answers: Answer[]

  protected override _initializeConfig(config: VennDiagramConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'gameData')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, gameData } = this.config
    const sprite = activityGame.getThemeController().getImageAssets().VENN_DIAGRAM_GRAPHIC
    this.place(new SpriteObject({ activityGame, sprite, width, height }))
    this.answers = PLACES.flatMap(({ index, third }) => {
      const sectionTitle = gameData.titles[index]
      const sectionData = gameData.titlesMap.get(sectionTitle ?? '')
      // An empty part gets neither title nor slots, and flatMap drops it from the answers.
      if (!sectionTitle || !sectionData?.length) return []
      const config = { activityGame, width: width / 3, height, sectionTitle, sectionData }
      // Sections stand by their centres: at a width of 900 they are 300 wide and lie at -300, 0
      // and 300.
      const slots = this.place(new VennDiagramSectionContainer(config), (third * width) / 3).getDropContainers()
      // The items of a section share one list of slots, so three items may fill its three slots in
      // whichever order.
      return sectionData.map((item) => ({ item, slots }))
    })
  }
}
