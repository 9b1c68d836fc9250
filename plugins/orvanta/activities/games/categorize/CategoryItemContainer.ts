/*
 * Makes one slot in the column of a category: a drop container of the slot's size, which is then
 * entered in the column's scroll container. The column must therefore be built before its slots.
 */
import type { ContainerConfig } from '../../objects/ContainerObject.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SlotRow } from '../../objects/SlotRow.ts'
import type { CategoryContainer } from './CategoryContainer.ts'

export interface CategoryItemConfig extends ContainerConfig {
  categoryContainer: CategoryContainer
}

/** A slot, which adds itself to its column and takes a tile that is dropped anywhere on that. */
export class CategoryItemContainer extends SlotRow<CategoryItemConfig> {
  protected override _initializeConfig(config: CategoryItemConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'categoryContainer')
  }

  protected override _create(): void {
    super._create()
    this.setInstanceName(GAME_COMPONENTS.CATEGORY_ITEM_CONTAINER.INSTANCE_NAME)
    const { activityGame, width, height, categoryContainer } = this.config
    // All slots of a column bear the same name, that of the category.
    const name = categoryContainer.config.text
    this.dropContainer = this.place(new DropContainer({ activityGame, width, height, name, resizeMode: 'OTHER' }))
    // Comes last, so that the list gets a slot that already has its drop container.
    categoryContainer.getScrollContainer().addGameObject(this)
  }

  getCategoryContainer(): CategoryContainer {
    return this.config.categoryContainer
  }

  override resize(width: number, height: number): void {
    super.resize(width, height)
    this.fitSlot(width)
  }
}
