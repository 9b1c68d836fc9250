import type { Area } from '../engine/buildLayout.ts'
import type { GameItem } from '../engine/GameContent.ts'
import { DraggableTile } from './DraggableTile.ts'
import type { DropContainer } from './DropContainer.ts'
import type { TileConfig } from './GameTile.ts'
import { type ScrollConfig, ScrollContainer } from './scrolling/ScrollContainer.ts'
import { shuffleUnsolved } from './shuffleUnsolved.ts'
import { fitTileHeight, fitTileWidth } from './tileSizes.ts'

/** An item, and the slots of which it is to fill one. */
export interface Answer {
  item: GameItem
  slots: DropContainer[]
}

export type TileBankConfig = ScrollConfig & Area & { answers: Answer[] }

/**
 * The shuffled tiles of a game, in their area. Tiles that look alike may stand in for each other, but no more of them go
 * to one place than belong there: they would take the slots that others need.
 */
export class TileBank extends ScrollContainer<TileBankConfig> {
  declare private tiles: BankTile[]
  declare private openAnswers: Answer[]

  protected override _create(): void {
    super._create()
    const { activityGame, answers, scrollMode, x, y } = this.config
    const root = this.getRootSprite()
    // The keyboard meets the tiles before the lists that they go to.
    root.remove()
    this.stage.world.addChild(root, this.stage.world.element.firstElementChild).setXY(x, y)

    const items = answers.map(({ item }) => item)
    const room = this.getRoomBesideBar()
    const size =
      scrollMode === 'VERTICAL'
        ? { width: room, height: fitTileHeight(this.stage, items, room, this.getLengthOfEach(items.length)) }
        : { width: fitTileWidth(this.stage, items, room), height: room }
    this.tiles = shuffleUnsolved(items, ({ look }) => look, activityGame.random).map(({ text, image, look }) => {
      const content = { textObject: text, spriteObject: image, choosesAlignment: true }
      return new BankTile({ activityGame, ...size, ...content, look, onPlaced: (slot) => this.tickOff(look, slot) })
    })
    for (const tile of this.tiles) this.addGameObject(tile)
    this.openAnswers = answers
    this.assignSlots()
  }

  private tickOff(look: string, slot: DropContainer): void {
    const given = this.openAnswers.find(({ item, slots }) => item.look === look && slots.includes(slot))
    this.openAnswers = this.openAnswers.filter((answer) => answer !== given)
    this.assignSlots()
  }

  private assignSlots(): void {
    for (const tile of this.tiles) {
      const twins = this.openAnswers.filter(({ item }) => item.look === tile.config.look)
      tile.assignedDropContainers = twins.flatMap(({ slots }) => slots)
    }
  }
}

class BankTile extends DraggableTile<TileConfig & { look: string; onPlaced(slot: DropContainer): void }> {
  protected override _onDropContainerSuccess(dropContainer: DropContainer): void {
    this.config.onPlaced(dropContainer)
    super._onDropContainerSuccess(dropContainer)
  }
}

/** The answers of items that have a slot each. Those whose places can't be told apart share their slots. */
export function shareSlots(places: { item: GameItem; slot: DropContainer; look: string }[]): Answer[] {
  return places.map(({ item, look }) => ({
    item,
    slots: places.filter((other) => other.look === look).map(({ slot }) => slot),
  }))
}
