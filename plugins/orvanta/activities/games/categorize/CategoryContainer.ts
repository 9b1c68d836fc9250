import { ContainerObject } from '../../objects/ContainerObject.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { TextContainer, type TextContainerConfig } from '../../objects/TextContainer.ts'

/** The title takes this share of the column, but on a tall stage no more than `MOST`. */
const TITLE_HEIGHT = { SHARE: 0.2, MOST: 80 }

/** A column: the category's label above the list of its slots. */
export class CategoryContainer extends ContainerObject<TextContainerConfig> {
  declare private scrollContainer: ScrollContainer

  protected override _initializeConfig(config: TextContainerConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'text')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, text } = this.config
    const title = Math.min(height * TITLE_HEIGHT.SHARE, this.stage.grow(TITLE_HEIGHT.MOST))
    this.place(new TextContainer({ activityGame, width, height: title, text }), 0, (title - height) / 2)
    const list = new ScrollContainer({ activityGame, width, height: height - title })
    this.scrollContainer = this.place(list, 0, title / 2)
  }

  getScrollContainer(): ScrollContainer {
    return this.scrollContainer
  }
}
