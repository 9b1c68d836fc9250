import { type ContainerConfig, ContainerObject } from './ContainerObject.ts'
import type { DropContainer } from './DropContainer.ts'

/** An item of a list that holds a slot, and lays itself out anew whenever the list stretches it. */
export abstract class SlotRow<Config extends ContainerConfig> extends ContainerObject<Config> {
  declare protected dropContainer: DropContainer

  getDropContainer(): DropContainer {
    return this.dropContainer
  }

  /** Gives the slot, and the tile in it, the row's height and that width at its right end. */
  protected fitSlot(width: number): void {
    const height = this.getHeight()
    this.dropContainer.resize(width, height)
    this.dropContainer.getFilledGameObjectItem()?.resize(width, height)
    this.dropContainer.setX((this.getWidth() - width) / 2)
  }
}
