/*
 * Puts a single tile with a fixed text at a fixed place and size. The text object comes first
 * because the tile takes it in its config.
 */
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { GameTile } from '../../objects/GameTile.ts'
import { TextObject } from '../../objects/TextObject.ts'

/** One tile, for developers to try the engine on. */
export class TestGame extends ActivityGame {
  override create(): void {
    super.create()
    const textObject = new TextObject({ activityGame: this, text: 'Text!!!!!', size: 25 })
    const tile = new GameTile({ activityGame: this, textObject, useWordWrap: true })
    tile.setXY(400, 300)
    tile.resize(400, 200)
  }
}
