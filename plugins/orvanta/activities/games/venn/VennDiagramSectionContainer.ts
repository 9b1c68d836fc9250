import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { GameItem } from '../../engine/GameContent.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { TextObject } from '../../objects/TextObject.ts'

export interface VennSectionConfig extends ContainerConfig {
  sectionTitle: string
  sectionData: GameItem[]
}

const { SECTIONS } = ACTIVITY_CONSTANTS.GAMES.VENN_DIAGRAM
const CONTENT_SPACING = 4
/** A share of its width, which keeps the slots within the ovals. */
const INNER_PADDING = 0.08
/** The shares of a section that lie within the ovals at the title's height, and above four slots. */
const TITLE_SIZE = { WIDTH: 0.64, HEIGHT: 0.13 }

/** A third of the diagram: a title and a stack of slots, each of which takes a drop anywhere on that third. */
export class VennDiagramSectionContainer extends ContainerObject<VennSectionConfig> {
  declare private dropContainers: DropContainer[]

  protected override _initializeConfig(config: VennSectionConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'sectionTitle', 'sectionData')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, sectionTitle: name, sectionData } = this.config
    const title = this.place(new TextObject({ activityGame, text: name }), 0, -height / 4)
    title.fitInto(width * TITLE_SIZE.WIDTH, height * TITLE_SIZE.HEIGHT)
    const size = {
      width: width * (1 - 2 * INNER_PADDING),
      height: height / (SECTIONS.MAX_ITEMS_PER_SECTION * SECTIONS.MAX),
    }
    this.dropContainers = sectionData.map((_, index) => {
      const y = (index - (sectionData.length - 1) / 2) * (size.height + CONTENT_SPACING)
      const slot = this.place(new DropContainer({ activityGame, ...size, name, resizeMode: 'OTHER' }), 0, y)
      slot.setBoundingBoxOffsetXY(0, -y)
      slot.resizeBoundingBox(width, height)
      return slot
    })
  }

  /** From the top. */
  getDropContainers(): DropContainer[] {
    return this.dropContainers
  }
}
