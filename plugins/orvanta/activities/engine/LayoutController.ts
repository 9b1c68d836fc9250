import { rowOfType } from '../document/gameTypes.ts'
import { GAMES } from '../games/GAMES.ts'
import type { ActivityGame } from './ActivityGame.ts'
import { buildLayout, type Layout } from './buildLayout.ts'
import { LAYOUTS, type LayoutName } from './LAYOUTS.ts'

/** Divides the stage into the areas of the game's type. */
export class LayoutController {
  private readonly game: ActivityGame
  private layout: unknown

  constructor(game: ActivityGame) {
    this.game = game
  }

  /** Only now has the stage the size of this round. */
  create(): void {
    const name = rowOfType(GAMES, this.game.getGameType())?.layout
    this.layout = name && buildLayout(LAYOUTS[name], this.game.getEngineGame())
  }

  /** A game names the layout of its row in `GAMES`, and gets that one's areas. */
  getLayout<Name extends LayoutName = LayoutName>(): Layout<(typeof LAYOUTS)[Name]> {
    return this.layout as Layout<(typeof LAYOUTS)[Name]>
  }
}
