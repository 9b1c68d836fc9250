import { type ButtonConfig, ButtonObject } from './ButtonObject.ts'
import { FONTS, GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { SpriteObject } from './SpriteObject.ts'
import { TextObject } from './TextObject.ts'

export interface TileButtonConfig extends ButtonConfig {
  text: string
  onClick(): void
}

/** After a press has counted. The second of a double click comes sooner. */
const PAUSE = 300

/** A raised button in the theme's colour, with a white text. A double press counts once. */
export class TileButton extends ButtonObject<TileButtonConfig> {
  declare private isPausing: boolean

  protected override _initializeConfig(config: TileButtonConfig): void {
    const { activityGame, text } = config
    config.sprite = activityGame.getThemeController().getThemeComponents().TILE_SHADOW
    config.textObject = new TextObject({ activityGame, text, color: FONTS.COLORS.WHITE })
    super._initializeConfig(config)
  }

  protected override _create(): void {
    super._create()
    const { activityGame, textObject } = this.config
    const { EDGE_OFFSET } = GAME_COMPONENTS.GAME_TILE
    const size = { width: this.getWidth(), height: this.getHeight() - EDGE_OFFSET }
    this.face.place(new SpriteObject({ activityGame, spriteId: 'TILE', ...size }), 0, -EDGE_OFFSET / 2)
    this.face.place(textObject!, 0, -EDGE_OFFSET / 2)
  }

  protected override _onClickEvent(): void {
    if (this.isPausing) return
    this.isPausing = true
    this.game.getTimer().addTimerEvent(PAUSE, () => {
      this.isPausing = false
    })
    this.config.onClick()
  }
}
