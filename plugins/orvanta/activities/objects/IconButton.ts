/*
 * Builds a button from a shadow picture as its face, with the yellow disc laid on it as an icon.
 * Subclasses can add further icons through `addIcon`, which land on top at the same height.
 */
import type { ImageAssetKey } from '../engine/ThemeController.ts'
import { type ButtonConfig, ButtonObject } from './ButtonObject.ts'
import { OWN_SIZE, SpriteObject } from './SpriteObject.ts'

const EDGE = 3

/** A round yellow button. */
export class IconButton<Config extends ButtonConfig = ButtonConfig> extends ButtonObject<Config> {
  protected override _initializeConfig(config: Config): void {
    const sprite = config.activityGame?.getThemeController().getImageAssets().YELLOW_BUTTON_SHADOW
    // Replaces a sprite the caller has given, too.
    super._initializeConfig(Object.assign(config, { sprite }, OWN_SIZE))
  }

  protected override _create(): void {
    super._create()
    // Lowers only the shadow: each icon is placed `EDGE` higher on the face, which cancels this.
    this.face.moveY(EDGE)
    this.addIcon('YELLOW_BUTTON')
  }

  protected addIcon(key: ImageAssetKey): SpriteObject {
    const sprite = this.game.getThemeController().getImageAssets()[key]
    return this.face.place(new SpriteObject({ activityGame: this.game, sprite, ...OWN_SIZE }), 0, -EDGE)
  }

  protected override _onClickEvent(): void {}
}
