/*
 * Shows an arrow icon on a button and turns the game's page when clicked. `isForward` decides both
 * the default name and the direction, so a forward button is called "previous".
 */
import { lang } from '#foundation/locale/lang.ts'
import { type ButtonConfig, ButtonObject } from './ButtonObject.ts'
import { type SpriteMaker, SpriteObject } from './SpriteObject.ts'

export interface PaginationButtonConfig extends ButtonConfig {
  /** "Forward" is towards the first page. */
  isForward: boolean
  navigationSprite: SpriteMaker
}

const ICON_INSET = 25

export class PaginationButton extends ButtonObject<PaginationButtonConfig> {
  declare paginationIcon: SpriteObject

  protected override _initializeConfig(config: PaginationButtonConfig): void {
    super._initializeConfig(config)
    config.name ??= lang.activity.player.pagination[config.isForward ? 'previous' : 'next']
  }

  protected override _create(): void {
    super._create()
    const { activityGame, navigationSprite: sprite } = this.config
    // The inset is for both sides together: a button of 50 gets an icon of 25. The button must be
    // larger than the inset.
    const size = { width: this.getWidth() - ICON_INSET, height: this.getHeight() - ICON_INSET }
    this.paginationIcon = this.face.place(new SpriteObject({ activityGame, sprite, ...size }))
  }

  protected override _onClickEvent(): void {
    if (this.config.isForward) this.game.pageForward()
    else this.game.pageBackward()
  }
}
