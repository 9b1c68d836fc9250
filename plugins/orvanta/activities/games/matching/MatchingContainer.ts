/*
 * Builds a row with a tile in its left half and a slot in the other, a fixed gap apart. The row
 * creates both children first and then calls its own resize, which places the tile and fits the
 * slot, so a later change of size takes the same path.
 */
import type { ContainerConfig } from '../../objects/ContainerObject.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { GameTile, type TileConfig } from '../../objects/GameTile.ts'
import { SlotRow } from '../../objects/SlotRow.ts'

export type MatchingConfig = ContainerConfig & Pick<TileConfig, 'spriteObject' | 'textObject'>

const CONTENT_SPACING = 10

/** The width of the tile, and of the slot, in a row of that width. */
export const halfOfRow = (width: number): number => (width - CONTENT_SPACING) / 2

/** A row: a tile, and beside it the slot for its match. */
export class MatchingContainer extends SlotRow<MatchingConfig> {
  declare private gameTile: GameTile

  protected override _create(): void {
    super._create()
    this.setInstanceName('MATCHING_CONTAINER')
    const { activityGame, width, height, spriteObject, textObject } = this.config
    const half = { activityGame, width: halfOfRow(width), height }
    const objectAlignment = spriteObject && textObject ? 'LEFT' : 'CENTER'
    this.gameTile = this.place(new GameTile({ ...half, spriteObject, textObject, objectAlignment }))
    this.dropContainer = this.place(new DropContainer({ ...half, name: this.gameTile.getName() }))
    this.resize(width, height)
  }

  getGameTile(): GameTile {
    return this.gameTile
  }

  override resize(width: number, height: number): void {
    super.resize(width, height)
    const half = halfOfRow(width)
    const { gameTile } = this
    // The tile is resized only for a new width and keeps its own height, even in a taller row.
    if (gameTile.getWidth() !== half) gameTile.resize(half, gameTile.getHeight())
    // Measured from the row's centre: a width of 210 gives halves of 100 and an x of -55, so the
    // tile's left edge is the row's, at -105. A tile 40 high in a row of 60 gets a y of -10 and
    // touches the top.
    gameTile.setXY((half - width) / 2, (gameTile.getHeight() - height) / 2)
    this.fitSlot(half)
  }
}
