/*
 * Lays out a fixed bar for one page, all of it while the object is being constructed. The text is
 * set once from the configuration, and the two buttons call the game themselves when clicked.
 * Later children lie on top, so the backgrounds go in before the buttons and the text.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { FONTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'
import { PaginationButton } from './PaginationButton.ts'
import { SpriteObject } from './SpriteObject.ts'
import { TextObject } from './TextObject.ts'

export interface PaginationBarConfig extends GameObjectConfig {
  /**
   * Counts from 1, as it is shown unchanged.
   */
  thisPage: number
  totalPages: number
  /** A panel of the total size behind the bar. */
  showCoreBackground?: boolean
  totalWidth?: number
  totalHeight?: number
}

const WIDTH = 200
/**
 * `SlidingPage` scales the bar by dividing by its own bar height of 50, so the two numbers must
 * change together.
 */
const HEIGHT = 50

/** Two arrows around a page's number. The left one calls the game's `pageForward`. */
export class GamePaginationBar extends GameObject<PaginationBarConfig> {
  declare pageForwardButton: PaginationButton
  declare pageBackwardButton: PaginationButton

  protected override _create(): void {
    super._create()
    const { activityGame, showCoreBackground, totalWidth: width, totalHeight: height } = this.config
    if (showCoreBackground)
      this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND', width, height }))
    this.place(
      new SpriteObject({ activityGame, spriteId: 'PAGINATION_BACKGROUND_CENTER', width: WIDTH, height: HEIGHT }),
    )
    this.pageForwardButton = this.createButton(true)
    const text = stringFormat(lang.activity.player.pagination.pageOf, this.config.thisPage, this.config.totalPages)
    this.place(new TextObject({ activityGame, text })).setFontSizeDynamic(
      WIDTH - 2 * HEIGHT - 8,
      28,
      FONTS.SIZE.DEFAULT,
    )
    this.pageBackwardButton = this.createButton(false)
  }

  private createButton(isForward: boolean): PaginationButton {
    const theme = this.game.getThemeController()
    const button = new PaginationButton({
      activityGame: this.game,
      sprite: theme.getThemeComponents()[isForward ? 'PAGINATION_BUTTON_LEFT' : 'PAGINATION_BUTTON_RIGHT'],
      navigationSprite: theme.getImageAssets()[isForward ? 'PREVIOUS_ICON' : 'NEXT_ICON'],
      width: HEIGHT,
      height: HEIGHT,
      isForward,
    })
    // The centres lie (200 - 50) / 2 = 75 from the middle, so each button ends flush with the bar
    // at 100. That leaves 100 between them, of which the text may take 92.
    return this.place(button, ((isForward ? -1 : 1) * (WIDTH - HEIGHT)) / 2)
  }
}
