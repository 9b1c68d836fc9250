import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DashedBox } from '../kit/DashedBox.ts'
import type { Point } from '../kit/DisplayObject.ts'
import { type ContainerConfig, ContainerObject } from './ContainerObject.ts'
import type { DraggableTile } from './DraggableTile.ts'
import { GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import type { GameObject } from './GameObject.ts'

export interface DropContainerConfig extends ContainerConfig {
  resizeMode?: keyof typeof GAME_COMPONENTS.DROP_CONTAINER.RESIZE_MODE
  /** What a child who can't see the stage needs to choose it, such as what stands beside it. Else it has a number. */
  name?: string
}

/** The slot of a category, which takes a tile that is dropped anywhere on the category. */
interface CategoryItem extends GameObject {
  getCategoryContainer(): GameObject
}

/** A place for one tile. The keyboard visits a game's places in the order in which they were made. */
export class DropContainer extends ContainerObject<DropContainerConfig> {
  declare private outline: DashedBox
  declare private tile?: DraggableTile

  protected override _create(): void {
    super._create()
    const { activityGame, width, height } = this.config
    this.outline = new DashedBox(this.stage, activityGame.getThemeController().getPrimaryColor())
    this.outline.setBox(width, height)
    this.addRootSpriteChild(this.outline)
    const number = activityGame.dropContainers.push(this)
    this.config.name ||= stringFormat(lang.activity.player.tiles.slot, number)
    this.getRootSprite().describe('group', this.config.name)
  }

  getIsFilled(): boolean {
    return this.tile !== undefined
  }

  getFilledGameObjectItem(): DraggableTile | undefined {
    return this.tile
  }

  /** Whether a tile that is let go at this point of the stage is meant for it. */
  isHitAt(point: Point): boolean {
    const holder = this.getRootSpriteParent()
    if (holder?.getInstanceName() === GAME_COMPONENTS.CATEGORY_ITEM_CONTAINER.INSTANCE_NAME) {
      const category = (holder.getInstance() as CategoryItem).getCategoryContainer()
      return category.getBoundingBox().containsPoint(point.x, point.y)
    }
    return this.getBoundingBox().containsPoint(point.x, point.y) && this.getRootSprite().isShownAt(point)
  }

  fill(tile: DraggableTile): void {
    this.tile = tile
    this.getRootSprite().adopt(tile.getRootSprite())
    if (this.config.resizeMode === 'SELF') this.resize(tile.getWidth(), tile.getHeight())
    else tile.resize(this.getWidth(), this.getHeight())
  }

  override resize(width: number, height: number): void {
    super.resize(width, height)
    this.outline.setBox(width, height)
  }
}
