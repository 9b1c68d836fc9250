import type { Area } from '../engine/buildLayout.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'
import { GamePaginationBar } from './GamePaginationBar.ts'

export interface PageConfig extends GameObjectConfig {
  gameContentArea: Area
  itemBankArea: Area
  contentIndex: number
  totalPages: number
  /** Where it waits, to the right of the stage or as far to the left. */
  rightOffscreenPosition: number
}

const BAR_HEIGHT = 50

/** One of a game's pages. What it holds is placed as on the stage, on which it stands at 0. */
export class SlidingPage<Config extends PageConfig = PageConfig> extends GameObject<Config> {
  declare private paginationBar: GamePaginationBar

  moveToRightInstant(): void {
    this.setX(this.config.rightOffscreenPosition)
  }

  moveToCenterFromRight(): void {
    this.moveToRightInstant()
    this.slideTo(0)
  }

  moveToCenterFromLeft(): void {
    this.setX(-this.config.rightOffscreenPosition)
    this.slideTo(0)
  }

  moveToLeftTween(): void {
    this.slideTo(-this.config.rightOffscreenPosition)
  }

  moveToRightTween(): void {
    this.slideTo(this.config.rightOffscreenPosition)
  }

  /** What is left of the game's area above the pagination bar. */
  protected getAreaAboveBar(): Area {
    const area = this.config.gameContentArea
    const taken = this.stage.grow(BAR_HEIGHT + 10)
    return { ...area, y: area.y - taken / 2, height: area.height - taken }
  }

  /** Last of all, as the keyboard is to meet it. */
  protected addPaginationBar(): void {
    const { activityGame, gameContentArea: area, contentIndex, totalPages } = this.config
    const height = this.stage.grow(BAR_HEIGHT)
    this.paginationBar = new GamePaginationBar({ activityGame, thisPage: contentIndex + 1, totalPages })
    this.place(this.paginationBar, area.x, area.y + (area.height - height) / 2)
    this.paginationBar.getRootSprite().setScale(height / BAR_HEIGHT)
  }

  /** Gives the page's point. The keyboard can go straight on to the next page. */
  protected complete(): void {
    this.paginationBar.pageBackwardButton.getRootSprite().focus()
    this.game.getScoreController().onCorrectAnswer()
  }

  private slideTo(targetX: number): void {
    const slide = this.game
      .getTweenController()
      .tweenBasicMove({ rootSprite: this.getRootSprite(), targetX, targetY: 0 })
    if (targetX === 0) slide.onComplete.add(() => this.stage.recoverFocus())
    slide.start()
  }
}
